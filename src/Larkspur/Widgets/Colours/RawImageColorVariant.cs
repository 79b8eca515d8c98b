using Engine;

namespace Larkspur.Widgets;

public sealed class RawImageColorVariant : VisualColorVariant<RawImage>;
