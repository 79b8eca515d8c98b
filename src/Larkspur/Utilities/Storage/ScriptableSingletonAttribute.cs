namespace Larkspur.Utilities;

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
