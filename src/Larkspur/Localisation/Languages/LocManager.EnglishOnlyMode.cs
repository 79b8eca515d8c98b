namespace Larkspur.Localisation;

public sealed partial class LocManager
{
    /// <summary>Which languages players get.</summary>
    public enum EnglishOnlyMode { EnglishOnly, EnglishOnlyDuringLiveRelease, AllLanguages }
}
