using Engine;

namespace Larkspur.Environment;

/// <summary>Whenever it is enabled in one of the listed environments, destroys its object.</summary>
public sealed class DestroyForEnvironment : Component
{
    [Authored] string[] destroyForEnvironments = [];

    [NotAuthored]
    public IReadOnlyList<string>? DestroyForEnvironments
    {
        get => destroyForEnvironments;
        set => destroyForEnvironments = [.. value ?? []];
    }

    protected override void OnEnable()
    {
        if (!EnvironmentSettings.EnsureInstance()) EngineLog.Error("Unable to load environment settings to test for object removal", this);
        else if (destroyForEnvironments.Contains(EnvironmentSettings.Name)) Destroy(Object);
    }
}

/// <summary>Whenever it is enabled on one of the chosen platforms, hides its object.</summary>
public sealed class DestroyForPlatforms : Component
{
    [Authored] bool debugEnable, removeComponentWhenValid = true;
    [Authored] PlatformFlags destroyOnPlatforms;

    [NotAuthored] public bool DebugEnable { get => debugEnable; set => debugEnable = value; }
    [NotAuthored] public bool RemoveComponentWhenValid { get => removeComponentWhenValid; set => removeComponentWhenValid = value; }
    [NotAuthored] public PlatformFlags DestroyOnPlatforms { get => destroyOnPlatforms; set => destroyOnPlatforms = value; }

    protected override void OnEnable()
    {
        if (destroyOnPlatforms.HasFlag(PlatformFlags.RuntimeCache.Current)) Object.SetActive(false);
    }
}
