namespace Larkspur.Localisation;

public abstract partial class UILocLabelBase
{
    /// <summary>Whether the label shows a text of the tables or words it was given.</summary>
    public enum TextUsageTypes { IsUsingLocString, WasSetDirectly }
}
