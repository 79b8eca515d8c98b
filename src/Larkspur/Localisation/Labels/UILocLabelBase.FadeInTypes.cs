namespace Larkspur.Localisation;

public abstract partial class UILocLabelBase
{
    /// <summary>How letters appear: one after another, or softly.</summary>
    public enum FadeInTypes { Typewriter, Fade }
}
