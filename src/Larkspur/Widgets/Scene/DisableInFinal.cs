using Engine;

namespace Larkspur.Widgets;

/// <summary>Disables an object that only helps with designing a layout.</summary>
public sealed class DisableInFinal : Component
{
    protected override void OnEnable() => Object.SetActive(false);
}
