namespace Larkspur.Localisation;

public sealed partial class LocManager
{
    public sealed class LocManagerSettings
    {
        public EnglishOnlyMode EnglishOnlyMode = EnglishOnlyMode.AllLanguages;
    }
}
