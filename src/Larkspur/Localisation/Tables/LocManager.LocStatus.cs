namespace Larkspur.Localisation;

public sealed partial class LocManager
{
    /// <summary>How a lookup ended.</summary>
    public enum LocStatus { Success, BadLocHashId, BadLocTableLine, NoTextFoundForLanguage }
}
