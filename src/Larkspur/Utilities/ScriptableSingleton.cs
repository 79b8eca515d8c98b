using System.Reflection;
using Engine;

namespace Larkspur.Utilities;

/// <summary>A settings asset of which one object exists, loaded when it is first asked for.</summary>
public abstract class ScriptableSingleton<T> : SettingsAsset where T : ScriptableSingleton<T>, new()
{
    /// <summary>Where such assets lie within the content.</summary>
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

/// <summary>Says where the one object of a settings class is loaded from.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ScriptableSingletonAttribute(string _resourcesPath) : Attribute
{
    /// <summary>Its path below the content's folder of resources, without an ending.</summary>
    public string ResourcesPath { get; } = _resourcesPath;

    /// <summary>Makes an object with default values where no file exists.</summary>
    public bool CreateDefaultAsset { get; set; }

    /// <summary>Works on a copy, so that changes never reach the authored object.</summary>
    public bool DuplicateAsset { get; set; }
}
