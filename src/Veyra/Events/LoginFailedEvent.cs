namespace Veyra.Events;

/// <summary>A login has succeeded after attempts that found the back end unavailable.</summary>
public struct LoginFailedEvent
{
    public int secondsSinceFirstAttempt;

    /// <summary>Failed attempts since the last report; at least 1.</summary>
    public int attemptCount;
}
