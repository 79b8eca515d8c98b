using System.Reflection;
using Engine;

namespace Larkspur.Utilities;

/// <summary>A settings asset with a single instance, which is loaded on first access.</summary>
public abstract class ScriptableSingleton<T> : SettingsAsset where T : ScriptableSingleton<T>, new()
{
    /// <summary>The content folder for such assets.</summary>
    const string ResourcesFolder = "resources/";

    static T? instance;

    public static bool HasInstance => instance != null;

    public static T? Instance
    {
        get
        {
            if (instance != null) return instance;
            var source = typeof(T).GetCustomAttribute<ScriptableSingletonAttribute>() ?? throw new NullReferenceException(
                $"ScriptableSingleton type {typeof(T).Name} doesn't have a {nameof(ScriptableSingletonAttribute)} descriptor attribute "
                + "assigned. Add one to define how the data should be loaded");
            string address = ResourcesFolder + source.ResourcesPath;
            if (ContentCatalogue.Has<T>(address))
            {
                var asset = ContentCatalogue.Load<T>(address);
                return instance = source.DuplicateAsset ? (T)asset.Copy() : asset;
            }
            string missing = $"No singleton asset of type '{typeof(T).Name}' could be found in the resources at '{source.ResourcesPath}' "
            + "to be used for the singleton base. ";
            EngineLog.Warning(missing + (source.CreateDefaultAsset ? "Creating a default..." : "Add one to to use"));
            return source.CreateDefaultAsset ? instance = Create<T>() : null;
        }
    }

    protected override void OnUnloaded()
    {
        if (ReferenceEquals(instance, this)) instance = null;
    }
}

/// <summary>Specifies where the instance of a settings class is loaded from.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ScriptableSingletonAttribute(string _resourcesPath) : Attribute
{
    /// <summary>The path in the content's resources folder, without extension.</summary>
    public string ResourcesPath { get; } = _resourcesPath;

    /// <summary>Creates an instance with default values if there is no file.</summary>
    public bool CreateDefaultAsset { get; set; }

    /// <summary>Uses a copy, so that changes never affect the authored object.</summary>
    public bool DuplicateAsset { get; set; }
}
