using System.Globalization;
using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>Remotely configured values, by key. The caller decides what a missing key means.</summary>
public interface IRemoteConfigService : IService
{
    Dictionary<string, RemoteConfigValue> ConfigValues { get; }

    /// <summary>The A/B tests that this player takes part in.</summary>
    IReadOnlyList<string> SplitTestGroups { get; }

    /// <summary>Whether a key has this value; <paramref name="defaultState"/> if the key is missing.</summary>
    /// <typeparam name="T">A string or a bool.</typeparam>
    bool RemoteConfigValueEquals<T>(string key, T requiredValue, bool defaultState);
}

/// <summary>A remotely configured value, or a local string in its place. It can be read as any type.</summary>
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

    /// <summary>0 if the text isn't a whole number.</summary>
    public long LongValue => sourceValue?.LongValue ?? longValue;

    /// <summary>0 if the text isn't a number.</summary>
    public double DoubleValue => sourceValue?.DoubleValue ?? doubleValue;

    public bool BooleanValue => sourceValue?.BooleanValue ?? booleanValue;

    public override string ToString() => StringValue ?? "";

    public static implicit operator RemoteConfigValue(bool value) => new(value ? "true" : "false");

    public static implicit operator RemoteConfigValue(int value) => new(value.ToString(CultureInfo.InvariantCulture));

    public static implicit operator RemoteConfigValue(string? value) => new(value);
}

/// <summary>A value from the remote configuration's own library, which converts the text itself.</summary>
public interface IHostedConfigValue
{
    string? StringValue { get; }
    long LongValue { get; }
    double DoubleValue { get; }
    bool BooleanValue { get; }
}
