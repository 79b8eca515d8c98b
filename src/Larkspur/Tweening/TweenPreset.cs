using Engine;

namespace Larkspur.Tweening;

/// <summary>A tween that several components share.</summary>
public sealed class TweenPreset : SettingsAsset
{
    public TweenData Tween = new();
}
