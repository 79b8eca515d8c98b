using Engine;

namespace Larkspur.Widgets;

/// <summary>Keeps an object that only helps whoever designs a layout out of the game.</summary>
public sealed class DisableInFinal : Component
{
    protected override void OnEnable() => Object.SetActive(false);
}
