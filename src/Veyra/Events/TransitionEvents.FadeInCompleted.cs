namespace Veyra.Events;

public static partial class TransitionEvents
{
    /// <summary>The screen is uncovered.</summary>
    public struct FadeInCompleted;
}
