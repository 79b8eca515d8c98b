using System.Globalization;

namespace Veyra.Match3;

/// <summary>
/// A kind of board piece: an authored asset that carries its rules. All pieces of a kind, on every board, refer to the same
/// object, and play never changes it.
/// </summary>
public abstract class BaseArchetype : SettingsAsset
{
    /// <summary>The kind's short code in a board written as text.</summary>
    [Authored] internal string? itemCode;
    [Authored] internal string onDamagedEvent = "";
    [Authored] internal string onDestroyedEvent = "";
    [Authored] internal string onGoalCollectedEvent = "";
    [Authored] internal bool validateMissing;

    public string OnDamagedEvent => onDamagedEvent;

    public string OnDestroyedEvent => onDestroyedEvent;

    /// <summary>Name of the event fired when the goal display counts one more of this kind; empty for none.</summary>
    public string OnGoalCollectedEvent => onGoalCollectedEvent;

    public bool ValidateMissing => validateMissing;

    protected string ItemCode => itemCode ?? "";

    /// <summary>Parses a placement value.</summary>
    /// <exception cref="FormatException">The text isn't a value of this type.</exception>
    public virtual T GetParameter<T>(int parameterIndex, string parameterString)
    {
        if (typeof(T) == typeof(TileColour))
        {
            return Enum.TryParse<TileColour>(parameterString, out var colour)
                ? (T)(object)colour
                : throw new FormatException($"\"{parameterString}\" isn't a tile colour.");
        }
        try { return (T)Convert.ChangeType(parameterString, typeof(T), CultureInfo.InvariantCulture); }
        catch (FormatException fault)
        {
            throw new FormatException(
                $"\"{parameterString}\" isn't a {typeof(T).Name}, which {Name} needs as value {parameterIndex + 1}.", fault);
        }
    }

    /// <summary>Casts the factory to the class that this kind needs.</summary>
    public static T ValidateFactory<T>(BaseFactory factory) where T : BaseFactory =>
        factory as T ?? throw new ArgumentException($"Invalid factory type, expected {typeof(T).Name} but got {factory.GetType().Name}");
}
