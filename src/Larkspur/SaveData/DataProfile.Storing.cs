using System.Globalization;
using Engine;

namespace Larkspur.SaveData;

// Turning keyed values into texts and back, the same on every device whatever its language.
public partial class DataProfile
{
    void SerialiseKeyedData() => keyedData = [.. Values.Select(value => new KeyedData { key = value.Key, type = value.Value.type, data = Text(value.Value.data) })];

    static string Text(object value) => value switch
    {
        float real => real.ToString("G7", CultureInfo.InvariantCulture),
        IFormattable number => number.ToString(null, CultureInfo.InvariantCulture),
        _ => value.ToString() ?? "",
    };

    /// <summary>A record that can't be read is reported and left out; the first record of a key wins.</summary>
    protected void RegenerateKeyedDataLookup()
    {
        keyedDataLookup = [];
        foreach (var record in keyedData ?? [])
        {
            if (record.key is null) EngineLog.Error($"{this} contains keyed data with a null key value. Skipping", this);
            else if (keyedDataLookup.TryGetValue(record.key, out var kept))
                EngineLog.Error($"{this} contains a duplicate key value '{record.key}'. The following value '{record.data}' will be dropped in favour of {kept}", this);
            else if (Parse(record) is { } value) keyedDataLookup.Add(record.key, new(record.type, value));
        }
    }

    object? Parse(KeyedData record)
    {
        switch (record.type)
        {
            case KeyedDataType.Int:
                if (int.TryParse(record.data, NumberStyles.Integer, CultureInfo.InvariantCulture, out int whole)) return whole;
                break;
            case KeyedDataType.Float:
                if (float.TryParse(record.data, NumberStyles.Float, CultureInfo.InvariantCulture, out float real)) return real;
                break;
            case KeyedDataType.String: return record.data ?? "";
            case KeyedDataType.Bool:
                if (bool.TryParse(record.data, out bool truth)) return truth;
                break;
            default:
                EngineLog.Error($"{this} contains the keyed data '{record.key}' with an unknown data type {record.type}. Skipping", this);
                return null;
        }
        string kind = record.type switch { KeyedDataType.Int => "an integer", KeyedDataType.Float => "a float", _ => "a bool" };
        EngineLog.Error($"{this} failed to parse the data '{record.data}' stored under the key '{record.key}' to {kind}. Skipping", this);
        return null;
    }
}
