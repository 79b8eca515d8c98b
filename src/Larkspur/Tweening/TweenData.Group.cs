using Engine;

namespace Larkspur.Tweening;

public sealed partial class TweenData
{
    /// <summary>A coloured label by which whoever authors a sequence tells its tweens apart.</summary>
    public sealed class Group
    {
        public string GroupName = "";
        public Color GroupColour = Color.White;
    }
}
