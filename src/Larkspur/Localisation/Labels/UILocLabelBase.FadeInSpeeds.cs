namespace Larkspur.Localisation;

public abstract partial class UILocLabelBase
{
    /// <summary>How fast letters appear.</summary>
    public enum FadeInSpeeds { Normal, Slow, Fast, Instant }
}
