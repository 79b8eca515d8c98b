namespace Veyra.Match3;

/// <summary>Implemented by the service that knows whether the player needs help.</summary>
public interface IEasyMode
{
    /// <summary>While this is on, spawners bring about matches now and then.</summary>
    bool EasyModeEnabled { get; }
}
