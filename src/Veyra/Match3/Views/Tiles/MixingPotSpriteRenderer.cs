using System.Numerics;
using Larkspur.Utilities;

namespace Veyra.Match3;

/// <summary>The gauge on a mixing pot: a bar that slides in from the left.</summary>
public sealed class MixingPotSpriteRenderer : BaseBehaviour
{
    /// <summary>An empty pot still shows its colour.</summary>
    const float LeastFill = 0.3f;

    const float LeastChange = 0.1f, SlideTime = 0.5f;

    [Authored] SpriteRenderer? fillBar;

    /// <summary>Where an empty bar would stand; a full one stands at 0.</summary>
    [Authored] float fillBarEmptyXPos = -1.3f;

    float previousFillAmount = float.MaxValue;
    Tween barTween;

    SpriteRenderer FillBar => fillBar.OrNull() ?? throw new InvalidOperationException($"fillBar not set on {Object.Name}");

    public void SetFillBarColour(Color _colour) => FillBar.Color = _colour;

    /// <param name="_amount">From 0 to 1. Small changes are ignored, so that this may be called in every frame.</param>
    public void SetFillAmount(float _amount)
    {
        _amount = Math.Clamp(_amount, LeastFill, 1);
        if (MathF.Abs(_amount - previousFillAmount) < LeastChange) return;
        var bar = FillBar.Transform;
        barTween.Kill();
        previousFillAmount = _amount;
        barTween = bar.TweenLocalPosition(bar.LocalPosition with { X = float.Lerp(fillBarEmptyXPos, 0, _amount) }, SlideTime);
    }
}
