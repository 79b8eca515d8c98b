using Engine;

namespace Larkspur.Widgets;

public sealed class ImageColorVariant : VisualColorVariant<Image>;
