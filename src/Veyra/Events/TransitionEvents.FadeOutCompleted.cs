namespace Veyra.Events;

public static partial class TransitionEvents
{
    /// <summary>The screen is covered.</summary>
    public struct FadeOutCompleted;
}
