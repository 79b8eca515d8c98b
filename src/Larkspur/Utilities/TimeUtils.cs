using System.Globalization;
using Engine;

namespace Larkspur.Utilities;

/// <summary>The current time, and a date format that is the same everywhere.</summary>
public static class TimeUtils
{
    public const string DATE_TIME_FORMAT = "dd/MM/yyyy HH:mm:ss";

    static readonly CultureInfo APPLIED_CULTURE = CultureInfo.InvariantCulture;

    /// <summary>Stands for a date that can't be read.</summary>
    public static readonly DateTime Default = DateTime.MinValue;

    public static DateTime Now => Clock.UtcNow;
    public static DateTime NowLocal => Clock.LocalNow;
    public static string SerialisedNow => SerialiseDateTime(Now);
    public static string SerialisedNowLocal => SerialiseDateTime(NowLocal);

    public static string SerialiseDateTime(DateTime _dateTime) => _dateTime.ToString(DATE_TIME_FORMAT, APPLIED_CULTURE);

    public static DateTime ParseDateTime(string _dateTime) => TryParseDateTime(_dateTime, out var value) ? value : Default;

    public static bool TryParseDateTime(string _dateTime, out DateTime _value)
    {
        const DateTimeStyles AsUtc = DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal;
        if (DateTime.TryParseExact(_dateTime, DATE_TIME_FORMAT, APPLIED_CULTURE, AsUtc, out _value)) return true;
        _value = Default;
        return false;
    }
}
