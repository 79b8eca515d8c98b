namespace Larkspur.Localisation;

public sealed partial class LocManager
{
    /// <summary>One row of a table: its texts in the order of the columns.</summary>
    public readonly record struct LanguageStrings(string[] strings);
}
