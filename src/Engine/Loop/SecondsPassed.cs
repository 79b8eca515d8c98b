namespace Engine;

/// <summary>Yielded by a routine that waits for a time, in game seconds or in unscaled ones.</summary>
public sealed class SecondsPassed(float seconds, bool scaled = true) : FrameCondition
{
    readonly double until = (scaled ? Clock.Time : Clock.UnscaledTime) + seconds;

    public override bool KeepsWaiting => (scaled ? Clock.Time : Clock.UnscaledTime) < until - 5e-7;
}
