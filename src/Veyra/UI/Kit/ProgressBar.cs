namespace Veyra.UI;

/// <summary>A progress bar with its figures, such as 3 / 10.</summary>
public sealed class ProgressBar : Component
{
    [Authored] RectTransform fill = null!;
    [Authored] Label figures = null!;
    [Authored] bool showsFigures = true;

    float shown;
    int total = 1;
    Tween growing;

    public void Show(int value, int of)
    {
        growing.Kill();
        total = of;
        Draw(value);
    }

    /// <summary>Grows or drains from its current value, while the figures count along.</summary>
    public Tween GrowTo(int value, float seconds = 0.8f)
    {
        growing.Kill();
        return growing = Tween.To(() => shown, Draw, (float)value, seconds).WithEase(Ease.OutQuad).WithOwner(this);
    }

    protected override void OnEnable() => Draw(shown);

    void Draw(float value)
    {
        shown = value;
        float share = total > 0 ? Math.Clamp(value / total, 0, 1) : Math.Sign(value);
        fill.Object.SetActive(share > 0);
        fill.AnchorMax = new(share, 1);
        // Never narrower than high, or its round ends would be squeezed.
        fill.OffsetMax = new((1 - share) * fill.Size.Y, 0);
        figures.Text = showsFigures ? $"{MathF.Round(value)} / {total}" : "";
    }
}
