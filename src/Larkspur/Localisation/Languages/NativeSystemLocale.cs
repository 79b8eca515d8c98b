using Engine;

namespace Larkspur.Localisation;

public static class NativeSystemLocale
{
    /// <summary>The country that the device is set to, as two capitals; empty when it has none.</summary>
    public static string GetLocale()
    {
        string country = Device.Country;
        if (country.Length == 0) EngineLog.Warning("[GetSystemLanguage] Returned null or empty location value");
        return country;
    }
}
