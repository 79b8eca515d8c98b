using Larkspur.Utilities;

namespace Veyra.Match3;

/// <summary>
/// A piece that levels can place: its kind, the settings that vary within that kind, and the values that a level may set. Play
/// never changes it.
/// </summary>
public abstract class BaseFactory : SettingsAsset
{
    [Authored] internal List<FactoryParameterSetup> parameters = [];

    /// <summary>The factory of the next stronger piece, if any. It is loaded through the factory library.</summary>
    [Authored] internal ReadOnlyAssetReference nextTierFactory = new();

    public IReadOnlyList<FactoryParameterSetup> Parameters => parameters;

    /// <summary>The kind of piece that a tile or cell factory makes. Other factories have none.</summary>
    public virtual ICellTileArchetype Archetype => throw new NotImplementedException($"{GetType().Name} has no archetype.");

    /// <summary>The first fault in the values that a level sets, or null.</summary>
    public virtual string? ValidateParameters(string? parameterString)
    {
        if (parameters.Count == 0) return null;
        if (string.IsNullOrEmpty(parameterString)) return "Missing parameters!";
        string[] values = parameterString.Split('/');
        for (int i = 0; i < parameters.Count; i++)
        {
            if (i >= values.Length) return "Missing parameter: " + parameters[i].description;
            if (!parameters[i].possibleValues.Contains(values[i]))
                return $"Parameter '{parameters[i].description}' has an invalid value: {values[i]}";
            if (OnValidateParameter(values[i], i) is { } fault) return fault;
        }
        return null;
    }

    /// <summary>The first fault among the values that this factory allows, or null.</summary>
    public string? ValidatePossibleParameters()
    {
        for (int i = 0; i < parameters.Count; i++)
            foreach (string value in parameters[i].possibleValues)
                if (OnValidateParameter(value, i) is { } fault) return fault;
        return null;
    }

    /// <summary>A kind's own check of a value; null if it is valid.</summary>
    protected virtual string? OnValidateParameter(string parameter, int parameterID) => null;
}

/// <summary>Marks factories whose pieces may cover several squares.</summary>
public interface ISizableFactory;

/// <summary>A value that a level can set for each piece it places.</summary>
public sealed class FactoryParameterSetup
{
    /// <summary>Its name in messages.</summary>
    public string description = "";

    /// <summary>The values that a level may set. The first is the default.</summary>
    public List<string> possibleValues = [];
}
