namespace Larkspur.Widgets;

public sealed partial class AnimationStart
{
    public sealed class AnimFloat
    {
        public string name = "";
        public float minValue, maxValue;
    }
}
