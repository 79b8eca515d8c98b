using System.Numerics;

namespace Engine;

/// <summary>Keeps registered rectangles of canvases inside the screen's safe area.</summary>
public sealed class SafeAreaFitter : Component
{
    readonly List<(Canvas Canvas, RectTransform Fitted)> registered = [];
    Rectangle fittedTo;
    Vector2 fittedScreen;

    /// <param name="fitted">A child that fills the canvas.</param>
    public void Register(Canvas canvas, RectTransform fitted)
    {
        registered.Add((canvas, fitted));
        Fit(fitted);
    }

    public void Unregister(Canvas canvas) => registered.RemoveAll(r => ReferenceEquals(r.Canvas, canvas));

    /// <summary>Fits everything again when the screen or its safe area has changed.</summary>
    /// <param name="isForced">Fits even when nothing has changed.</param>
    public void Refresh(bool isForced = false)
    {
        if (!isForced && fittedTo == Screen.SafeArea && fittedScreen == new Vector2(Screen.Width, Screen.Height)) return;
        fittedTo = Screen.SafeArea;
        fittedScreen = new(Screen.Width, Screen.Height);
        registered.RemoveAll(static r => r.Canvas == null || r.Fitted.Object == null);
        foreach (var (_, fitted) in registered) Fit(fitted);
    }

    protected internal override void LateUpdate() => Refresh();

    static void Fit(RectTransform fitted)
    {
        var screen = new Vector2(Screen.Width, Screen.Height);
        fitted.AnchorMin = Screen.SafeArea.Min / screen;
        fitted.AnchorMax = Screen.SafeArea.Max / screen;
        fitted.OffsetMin = fitted.OffsetMax = Vector2.Zero;
    }
}
