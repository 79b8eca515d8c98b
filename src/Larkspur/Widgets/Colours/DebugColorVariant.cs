using Engine;

namespace Larkspur.Widgets;

/// <summary>Notes the colours with which a layout was designed.</summary>
public sealed class DebugColorVariant : Component
{
    [Authored] BubbleColorTypes globalBubbleColor;
    [Authored] RarityColorTypes globalRarityColor;

    public BubbleColorTypes GlobalBubbleColor => globalBubbleColor;
    public RarityColorTypes GlobalRarityColor => globalRarityColor;
}
