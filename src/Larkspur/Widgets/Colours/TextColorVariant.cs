using Engine;

namespace Larkspur.Widgets;

public sealed class TextColorVariant : VisualColorVariant<Label>;
