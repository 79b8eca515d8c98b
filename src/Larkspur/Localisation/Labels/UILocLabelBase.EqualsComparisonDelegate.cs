namespace Larkspur.Localisation;

public abstract partial class UILocLabelBase
{
    public delegate bool EqualsComparisonDelegate<in T>(T _a, T _b);
}
