using Engine;

namespace Larkspur.Utilities;

public static class SpriteRendererExtensions
{
    public static void SetAlpha(this SpriteRenderer _sprite, float _a) => _sprite.Color = _sprite.Color.WithAlpha(_a);
}
