using Engine;

namespace Larkspur.Widgets;

public sealed class SpriteRendererColorVariant : VisualColorVariant<SpriteRenderer>;
