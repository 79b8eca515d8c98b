namespace Larkspur.Localisation;

public abstract partial class UILocLabelBase
{
    public enum CulledTextStates { HasNoCulledText, HasCulledText }
}
