namespace Veyra.Match3;

/// <summary>What levels and pieces need from the service that runs them. Without the service, easy mode is off.</summary>
public interface IMatch3Service
{
    /// <summary>While on, spawners create a match now and then.</summary>
    bool EasyModeEnabled { get; }

    /// <summary>Whether the bonus of a won level is playing.</summary>
    bool IsEOR { get; }

    FactoryLibrary FactoryLibrary { get; }
}
