using System.Numerics;
using Larkspur.UIPanels;
using Veyra.UI;

namespace Veyra.Tutorial;

/// <summary>Darkens the screen except for the subject of a lesson, and lets the pointer through only there.</summary>
public sealed class PNL_Darkenator : UIPanel
{
    public enum DarkenatorType
    {
        Normal = 0,

        /// <summary>Not visible, but blocks the pointer.</summary>
        Invisible = 1,

        Underlay = 2,

        /// <summary>Without a hole.</summary>
        FullCover = 3,

        /// <summary>Neither visible nor in the pointer's way.</summary>
        None = 4,
    }

    const string ignoreEncapulationTag = "IgnoreFTUEEncapsulation";

    /// <summary>In canvas units: around interface elements, around squares, and the width of the frame.</summary>
    const float Margin = 14, SquareMargin = 5, Frame = 10;

    const float FadeSeconds = 0.2f;

    [Authored] CutoutOverlay veil = null!;
    [Authored] CanvasGroup canvasGroup = null!;
    [Authored] RectTransform complexShape = null!, complexShapeSecondary = null!;
    [Authored] FTUEHand handFTUE = null!;
    [Authored] SceneObject skipButton = null!;

    RectTransform? focusTarget;
    (Rectangle First, Rectangle Second)? worldFocus;
    DarkenatorType currentType;
    bool encapsulateChildren;
    float darkness;
    int lastFrameShown;

    public FTUEHand HandFTUE => handFTUE;

    /// <summary>Whether it highlights something in the game, and not only Ines's line.</summary>
    internal bool HasFocus => worldFocus is not null || focusTarget is not null && !IsAboutLine;

    internal bool IsFocusGone => HasFocus && focusTarget is { Object: not { IsDestroyed: false, ActiveInHierarchy: true } };

    /// <summary>Whether a popup covers it.</summary>
    internal bool IsFocusCovered => focusTarget is { } target ? ModalPanel.Covers(target) : ModalPanel.Top is not null;

    bool IsAboutLine => focusTarget?.Object == PNL_FTUE_Dialogue.ActiveDialogueBox?.Container;

    /// <summary>Keeps an interface element bright, wherever it moves.</summary>
    public void FocusRect(RectTransform focusTarget, DarkenatorType type, bool encapsulateChildren)
    {
        (this.focusTarget, worldFocus, currentType, this.encapsulateChildren) = (focusTarget, null, type, encapsulateChildren);
        Refocus();
    }

    /// <summary>Keeps two areas of the world bright; for one, pass it twice.</summary>
    public void FocusWorldRects(Rectangle rect, Rectangle secondaryRect)
    {
        (focusTarget, worldFocus, currentType) = (null, (rect, secondaryRect), DarkenatorType.Normal);
        Refocus();
    }

    /// <summary>The holes stay where they are.</summary>
    public void ClearFocusTarget() => (focusTarget, worldFocus) = (null, null);

    public void SetPressToSkipUIActive(bool activeState) => skipButton.SetActive(activeState);

    protected override void OnInit() => OnTurnOff();

    /// <summary>Stays dark if the next step follows at once.</summary>
    protected override void OnTurnOn()
    {
        if (Clock.Frame - lastFrameShown > 1) darkness = 0;
        Refocus();
    }

    protected override void OnTurnOff()
    {
        ClearFocusTarget();
        handFTUE.Hide();
        SetPressToSkipUIActive(false);
    }

    protected override void LateUpdate()
    {
        lastFrameShown = Clock.Frame;
        darkness = Math.Min(1, darkness + Clock.UnscaledDeltaTime / FadeSeconds);
        veil.Rims[0].Color = veil.Rims[0].Color.WithAlpha(0.28f + 0.14f * MathF.Sin((float)(Clock.UnscaledTime % Math.Tau) * 4));
        Refocus();
    }

    void Refocus()
    {
        canvasGroup.Alpha = currentType is DarkenatorType.Invisible or DarkenatorType.None ? 0 : darkness;
        veil.CatchesPointer = currentType != DarkenatorType.None;
        complexShape.Object.SetActive(currentType != DarkenatorType.FullCover && HasFocus);
        complexShapeSecondary.Object.SetActive(worldFocus is not null);
        if (worldFocus is var (first, second))
        {
            Cut(complexShape, first, SquareMargin);
            Cut(complexShapeSecondary, second, SquareMargin);
            MakeWay(first.Union(second));
        }
        else if (focusTarget is { Object.IsDestroyed: false } && complexShape.Object.ActiveSelf)
        {
            var area = encapsulateChildren ? Enclose(focusTarget, WorldArea(focusTarget)) : WorldArea(focusTarget);
            Cut(complexShape, area, Margin);
            MakeWay(area);
        }
    }

    void MakeWay(Rectangle area) => PNL_FTUE_Dialogue.KeepClearOf(area.Inflate((Margin + Frame) * Transform.WorldScale.X));

    /// <summary>Reduces the margin at the screen's edge, so that the whole frame stays visible.</summary>
    void Cut(RectTransform hole, Rectangle area, float margin)
    {
        float unit = Transform.WorldScale.X;
        var (wide, screen) = (area.Inflate(margin * unit), WorldArea(Object.Rect!).Inflate(-Frame * unit));
        var cut = Rectangle.Between(Vector2.Clamp(wide.Min, screen.Min, screen.Max), Vector2.Clamp(wide.Max, screen.Min, screen.Max));
        hole.Position = new(cut.Center, hole.Position.Z);
        hole.SetSize(cut.Size / unit);
    }

    internal static Rectangle WorldArea(RectTransform thing) => thing.Rect.Transform(thing.LocalToWorld);

    static Rectangle Enclose(Transform parent, Rectangle area)
    {
        for (int i = 0; i < parent.ChildCount; i++)
        {
            if (parent.GetChild(i) is not RectTransform { Object.ActiveSelf: true } child) continue;
            area = Enclose(child, child.Object.Tag == ignoreEncapulationTag ? area : area.Union(WorldArea(child)));
        }
        return area;
    }
}
