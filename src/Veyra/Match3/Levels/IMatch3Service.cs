namespace Veyra.Match3;

/// <summary>What levels and their pieces ask of the service that runs them. Without it easy mode is off.</summary>
public interface IMatch3Service
{
    /// <summary>While this is on, spawners bring about matches now and then.</summary>
    bool EasyModeEnabled { get; }

    /// <summary>The bonus of a won level is being played.</summary>
    bool IsEOR { get; }

    FactoryLibrary FactoryLibrary { get; }
}
