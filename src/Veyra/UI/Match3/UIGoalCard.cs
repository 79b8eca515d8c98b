namespace Veyra.UI;

/// <summary>Makes a card as high as the goals on it, up to the height at which they have to shrink.</summary>
public sealed class UIGoalCard : Component
{
    [Authored] RectTransform? goals;

    /// <summary>Above and below the goals.</summary>
    [Authored] float margin;

    [Authored] float largestHeight;

    protected override void LateUpdate()
    {
        if (goals is null || Object.Rect is not { } card) return;
        float height = Math.Min(largestHeight, goals.Size.Y + margin);
        if (card.SizeDelta.Y != height) card.SizeDelta = card.SizeDelta with { Y = height };
    }
}
