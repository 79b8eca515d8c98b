using System.Globalization;
using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>Values that are tuned from afar, by key. What an absent key means is up to whoever asks.</summary>
public interface IRemoteConfigService : IService
{
    Dictionary<string, RemoteConfigValue> ConfigValues { get; }

    /// <summary>The tests in which this player takes part.</summary>
    IReadOnlyList<string> SplitTestGroups { get; }

    /// <summary>Whether a key has this value; <paramref name="defaultState"/> when there is no such key.</summary>
    /// <typeparam name="T">A text or a truth value.</typeparam>
    bool RemoteConfigValueEquals<T>(string key, T requiredValue, bool defaultState);
}

/// <summary>One value that is tuned from afar, or a local text in its place, which can be read as any kind.</summary>
public readonly struct RemoteConfigValue
{
    readonly string? stringValue;
    readonly long longValue;
    readonly double doubleValue;
    readonly bool booleanValue;
    readonly IHostedConfigValue? sourceValue;

    public RemoteConfigValue(IHostedConfigValue sourceValue) => this.sourceValue = sourceValue;

    public RemoteConfigValue(string? value)
    {
        stringValue = value;
        booleanValue = string.Equals(value?.Trim(), "true", StringComparison.OrdinalIgnoreCase);
        _ = double.TryParse(value, NumberStyles.Float | NumberStyles.AllowThousands, CultureInfo.InvariantCulture, out doubleValue);
        _ = long.TryParse(value, NumberStyles.Integer, CultureInfo.InvariantCulture, out longValue);
    }

    public string? StringValue => sourceValue != null ? sourceValue.StringValue : stringValue;

    /// <summary>0 for a text that is no whole number.</summary>
    public long LongValue => sourceValue?.LongValue ?? longValue;

    /// <summary>0 for a text that is no number.</summary>
    public double DoubleValue => sourceValue?.DoubleValue ?? doubleValue;

    public bool BooleanValue => sourceValue?.BooleanValue ?? booleanValue;

    public override string ToString() => StringValue ?? "";

    public static implicit operator RemoteConfigValue(bool value) => new(value ? "true" : "false");

    public static implicit operator RemoteConfigValue(int value) => new(value.ToString(CultureInfo.InvariantCulture));

    public static implicit operator RemoteConfigValue(string? value) => new(value);
}

/// <summary>A value as the remote configuration's own library gives it, with that library's reading of its text.</summary>
public interface IHostedConfigValue
{
    string? StringValue { get; }
    long LongValue { get; }
    double DoubleValue { get; }
    bool BooleanValue { get; }
}
