namespace Veyra.Events;

public static partial class TransitionEvents
{
    /// <summary>The screen begins to be uncovered.</summary>
    public struct FadeInTriggered
    {
        /// <summary>Seconds.</summary>
        public float fadeDuration;
    }
}
