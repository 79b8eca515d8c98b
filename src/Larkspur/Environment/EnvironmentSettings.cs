using System.ComponentModel;
using System.Diagnostics.CodeAnalysis;
using Engine;

namespace Larkspur.Environment;

/// <summary>The environment that this build belongs to, and its variables. Read from the content on first use.</summary>
public sealed partial class EnvironmentSettings : SettingsAsset
{
    public const string DEFAULT_ENVIRONMENT_NAME = "<Default>";

    /// <summary>A file in the content's resources folder.</summary>
    const string BUILD_ENVIRONMENT_VARIABLES = "resources/Larkspur/EnvironmentSettings";

    static EnvironmentSettings? instance;

    readonly Dictionary<string, string> data = [];

    /// <summary>The running environment's name; null until the settings are loaded.</summary>
    public static new string? Name { get; private set; }

    [ProgramLoad]
    static void Reset()
    {
        instance = null;
        Name = null;
    }

    /// <summary>Loads the settings unless they are loaded already. If that fails, the next call tries again.</summary>
    public static bool EnsureInstance()
    {
        if (instance != null) return true;
        if (!GetBuildResource(out var description)) return false;
        instance = Create<EnvironmentSettings>(nameof(EnvironmentSettings));
        instance.InitEnvironment(description);
        EngineLog.Info($"[EnvironmentSettings] Initialised for environment '{Name}'", instance);
        return true;
    }

    public static bool HasVariable(string _name) => EnsureInstance() && instance!.data.ContainsKey(_name);

    public static T? GetVariable<T>(string _name, T? _default = default) =>
        TryGetVariable(_name, out T? value, _default) ? value : _default;

    /// <summary>False, with the default, if the variable doesn't exist or can't be converted to <typeparamref name="T"/>.</summary>
    public static bool TryGetVariable<T>(string _name, out T? _output, T? _default = default)
    {
        _output = _default;
        if (!EnsureInstance() || !instance!.data.TryGetValue(_name, out string? text)) return false;
        try
        {
            // Settings are written the same way for every player, whatever the device's language.
            if (TypeDescriptor.GetConverter(typeof(T)).ConvertFromInvariantString(text) is not T value) return false;
            _output = value;
            return true;
        }
        catch (Exception failure) when (failure is NotSupportedException or FormatException or ArgumentException or OverflowException)
        {
            return false;
        }
    }

    static bool GetBuildResource([NotNullWhen(true)] out BuildEnvironmentDescription? description)
    {
        description = null;
        if (!ContentCatalogue.Has<string>(BUILD_ENVIRONMENT_VARIABLES))
        {
            EngineLog.Error("[EnvironmentSettings] Failed to find the build resource file");
            return false;
        }
        try
        {
            description = FieldJson.Read<BuildEnvironmentDescription>(
                ContentCatalogue.Load<string>(BUILD_ENVIRONMENT_VARIABLES).TrimStart('\uFEFF')) ?? new();
            return true;
        }
        catch (Exception failure)
        {
            EngineLog.Error($"[EnvironmentSettings] Failed to parse the build resource file. ERROR: {failure}");
            return false;
        }
    }

    void InitEnvironment(BuildEnvironmentDescription description)
    {
        Name = description.name;
        foreach (var variable in description.variables)
        {
            if (data.TryGetValue(variable.key, out string? previous))
                EngineLog.Warning($"[EnvironmentSettings] Duplicate variable value under the key '{variable.key}'. "
                    + $"The previous value of '{previous}' will be replaced with '{variable.value}'", this);
            data[variable.key] = variable.value;
        }
    }

    /// <summary>An environment as written in its file.</summary>
    public sealed class BuildEnvironmentDescription
    {
        public string name = "";
        public List<BuildEnvironmentValue> variables = [];
    }

    public sealed class BuildEnvironmentValue
    {
        public string key = "";
        public string value = "";
    }

    [FeatureDefineOptions("The collection of features that can be enabled for processing Environment Settings")]
    public enum EnvironmentSettingsFeatures
    {
        [FeatureSymbolDefinition("LK_ENV_USE_COMP", "The environment settings should be compressed for the final build")]
        CompressForBuild = 0,

        [FeatureSymbolDefinition("LK_ENV_USE_ENC", "The environment settings should be encrypted for the final build")]
        EncryptForBuild = 1,
    }
}

/// <summary>Marks a text field that names a variable of the build's environment.</summary>
[AttributeUsage(AttributeTargets.Field, Inherited = false)]
public sealed class EnvironmentVariableAttribute : Attribute;

/// <summary>Marks an enumeration of features that a build may turn on.</summary>
[AttributeUsage(AttributeTargets.Enum, Inherited = false)]
public sealed class FeatureDefineOptionsAttribute(string _tooltip = "", string _name = "") : Attribute
{
    public string Tooltip { get; } = _tooltip;
    public string Name { get; } = _name;
}

/// <summary>Names the compile-time symbol that turns a feature on.</summary>
[AttributeUsage(AttributeTargets.Field, Inherited = false)]
public sealed class FeatureSymbolDefinitionAttribute(string _defineSymbol, string _tooltip = "", string _name = "") : Attribute
{
    public string DefineSymbol { get; } = _defineSymbol;
    public string Tooltip { get; } = _tooltip;
    public string Name { get; } = _name;
}
