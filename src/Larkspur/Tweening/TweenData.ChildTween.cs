namespace Larkspur.Tweening;

public sealed partial class TweenData
{
    /// <summary>A tween of a sequence and when it starts.</summary>
    public sealed class ChildTween
    {
        public TweenEntry Tween = new();
        public float StartTime;
    }
}
