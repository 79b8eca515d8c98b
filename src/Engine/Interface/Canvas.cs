using System.Numerics;

namespace Engine;

/// <summary>
/// Holds interface elements and draws everything below it in tree order. A nested canvas is drawn with its parent, unless it
/// <see cref="OverridesSorting"/>. A canvas that fills its camera uses the units of its <see cref="CanvasScaler"/>, or pixels
/// if it has none.
/// </summary>
[NeedsRect]
public sealed class Canvas : Visual, IPaintScope
{
    static readonly List<Canvas> enabled = [];

    CanvasMode mode;
    Camera? camera;
    bool isPaintingOwn;

    /// <summary>The canvas's transform before it filled a camera.</summary>
    (Vector2 Size, Vector3 Place, Vector3 Angles, Vector3 Scale)? unfitted;

    static Canvas() => Screen.Resized += FitAll;

    public CanvasMode Mode
    {
        get => mode;
        set
        {
            mode = value;
            if (mode == CanvasMode.World) TakeBackFit(); else Fit();
        }
    }

    /// <summary>The camera it fills; if null, the camera that follows the main one, or else the main one.</summary>
    public Camera? Camera
    {
        get => camera;
        set { camera = value; Fit(); }
    }

    /// <summary>Gives a nested canvas its own place in the drawing order.</summary>
    public bool OverridesSorting;

    /// <summary>If false, everything on it ignores the pointer.</summary>
    public bool TakesInput = true;

    /// <summary>Pixels per unit, if it fills its camera.</summary>
    public float ScaleFactor { get; private set; } = 1;

    /// <summary>False if it is drawn together with its parent canvas.</summary>
    public bool IsRoot => OverridesSorting || ParentCanvas is null;

    /// <summary>True for a nested canvas that is drawn separately.</summary>
    internal bool IsApart => OverridesSorting && ParentCanvas != null;

    internal static IReadOnlyList<Canvas> All => enabled;

    Canvas? ParentCanvas => Transform.Parent?.Object.GetComponentInParent<Canvas>();

    /// <summary>The camera that decides where its elements appear on screen.</summary>
    internal Camera? Viewer => camera.OrNull() ?? (mode == CanvasMode.World ? Engine.Camera.Main : FollowingCamera ?? Engine.Camera.Main);

    static Camera? FollowingCamera
    {
        get
        {
            var cameras = Engine.Camera.All;
            for (int i = 0; i < cameras.Count; i++)
                if (cameras[i].FollowsMain) return cameras[i];
            return null;
        }
    }

    protected internal override bool PaintsTree => true;

    protected internal override void Paint(Painter painter)
    {
        isPaintingOwn = true;
        if (IsApart) PaintApart(painter);
        else painter.PaintTree(Object);
        isPaintingOwn = false;
    }

    /// <summary>A canvas that is drawn separately is skipped by its parent.</summary>
    bool IPaintScope.BeginPaint(Painter painter) => isPaintingOwn || !IsApart;

    void IPaintScope.EndPaint(Painter painter) { }

    /// <summary>The canvas is still faded and clipped by its ancestors.</summary>
    void PaintApart(Painter painter)
    {
        float before = painter.PushOpacity(CanvasGroup.AlphaAbove(Object));
        int clips = 0;
        for (var at = Transform.Parent; at != null; at = at.Parent)
            if (at.Object.GetComponent<RectMask>() is { IsActiveAndEnabled: true } mask)
            {
                painter.Enter(at);
                painter.PushClip(mask.Area);
                clips++;
            }
        painter.PaintTree(Object);
        while (clips-- > 0) painter.PopClip();
        painter.PopOpacity(before);
    }

    protected internal override void OnEnable()
    {
        enabled.Add(this);
        // The camera that shows the parent canvas has to see this one too.
        if (Object.Layer == Layer.Default && ParentCanvas is { } parent) Object.Layer = parent.Object.Layer;
        Fit();
    }

    protected internal override void OnDisable() => enabled.Remove(this);

    /// <summary>Moves every canvas to where its camera is looking.</summary>
    internal static void FitAll()
    {
        for (int i = 0; i < enabled.Count; i++) enabled[i].Fit();
    }

    internal void Fit()
    {
        if (Object is not { ActiveInHierarchy: true } || mode == CanvasMode.World || Object.Rect is not { } rect || ParentCanvas != null)
            return;
        unfitted ??= (rect.SizeDelta, rect.LocalPosition, rect.LocalAngles, rect.LocalScale);
        var viewer = Viewer;
        float cameraHeight = 2 * (viewer?.OrthographicSize ?? 5);
        ScaleFactor = Object.GetComponent<CanvasScaler>() is { IsActiveAndEnabled: true } scaler
            ? scaler.ScaleFor(Screen.Width, Screen.Height)
            : 1;
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = new(0.5f);
        rect.SizeDelta = new Vector2(Screen.Width, Screen.Height) / ScaleFactor;
        var place = viewer?.Transform.Position ?? Vector3.Zero;
        var wanted = new Vector3(place.X, place.Y, rect.Position.Z);
        // Rounding errors must not count as movement, or everything on the canvas would be laid out again in every frame.
        if (Vector3.DistanceSquared(rect.Position, wanted) > 1e-10f) rect.Position = wanted;
        float turn = viewer?.Transform.Rotation ?? 0;
        if (MathF.Abs(rect.Rotation - turn) > 1e-4f) rect.Rotation = turn;
        float scale = cameraHeight * ScaleFactor / Screen.Height / (rect.Parent?.WorldScale.X ?? 1);
        rect.LocalScale = new(scale, scale, scale);
    }

    /// <summary>Restores the transform, for code that adds a canvas first and only then says that it stands in the world.</summary>
    void TakeBackFit()
    {
        if (unfitted is not { } before || Object.Rect is not { } rect) return;
        unfitted = null;
        (rect.SizeDelta, rect.LocalPosition, rect.LocalAngles, rect.LocalScale) = before;
    }
}

/// <summary>Whether a canvas fills its camera's view, or stands in the world like any other object.</summary>
public enum CanvasMode { FillsCamera, World }

/// <summary>
/// Gives a canvas units that scale with the screen. If this is disabled or missing, the canvas is measured in pixels.
/// </summary>
public sealed class CanvasScaler : Component
{
    Vector2 referenceResolution = new(1920, 1080);
    float matchWidthOrHeight = 0.5f;

    /// <summary>The size of the canvas on a screen with this aspect ratio.</summary>
    public Vector2 ReferenceResolution
    {
        get => referenceResolution;
        set { referenceResolution = Vector2.Max(value, Vector2.One); Refit(); }
    }

    /// <summary>For other aspect ratios: 0 keeps the canvas's width, 1 its height, 0.5 weighs both equally.</summary>
    public float MatchWidthOrHeight
    {
        get => matchWidthOrHeight;
        set { matchWidthOrHeight = Math.Clamp(value, 0, 1); Refit(); }
    }

    /// <summary>Pixels per unit.</summary>
    public float ScaleFor(float width, float height) =>
        MathF.Pow(width / referenceResolution.X, 1 - matchWidthOrHeight) * MathF.Pow(height / referenceResolution.Y, matchWidthOrHeight);

    protected internal override void OnEnable() => Refit();

    protected internal override void OnDisable() => Refit();

    void Refit()
    {
        if (Object is { } holder) holder.GetComponent<Canvas>()?.Fit();
    }
}
