namespace Veyra.Events;

public static partial class TransitionEvents
{
    /// <summary>The screen begins to be covered.</summary>
    public struct FadeOutTriggered
    {
        /// <summary>Seconds.</summary>
        public float fadeDuration;
    }
}
