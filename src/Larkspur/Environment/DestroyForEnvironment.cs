using Engine;

namespace Larkspur.Environment;

/// <summary>Destroys its object in the listed environments, each time it is switched on.</summary>
public sealed class DestroyForEnvironment : Component
{
    [Authored] string[] destroyForEnvironments = [];

    [NotAuthored] public IReadOnlyList<string>? DestroyForEnvironments { get => destroyForEnvironments; set => destroyForEnvironments = [.. value ?? []]; }

    protected override void OnEnable()
    {
        if (!EnvironmentSettings.EnsureInstance()) EngineLog.Error("Unable to load environment settings to test for object removal", this);
        else if (destroyForEnvironments.Contains(EnvironmentSettings.Name)) Destroy(Object);
    }
}
