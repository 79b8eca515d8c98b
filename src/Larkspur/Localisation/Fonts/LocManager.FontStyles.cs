namespace Larkspur.Localisation;

public sealed partial class LocManager
{
    /// <summary>Which of a font's three materials a label shows.</summary>
    public enum FontStyles { Normal, Stroked, Underlined }
}
