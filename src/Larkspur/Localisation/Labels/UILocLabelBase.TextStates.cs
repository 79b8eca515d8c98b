namespace Larkspur.Localisation;

public abstract partial class UILocLabelBase
{
    public enum TextStates { FadingIn, AllTextShown }
}
