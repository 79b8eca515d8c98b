using System.Numerics;

namespace Engine;

/// <summary>
/// Holds interface elements and draws everything below it in tree order. A canvas below another is drawn with it, unless it
/// <see cref="OverridesSorting"/>. One that fills its camera is measured in the units of its <see cref="CanvasScaler"/>, or in
/// pixels where it has none.
/// </summary>
[NeedsRect]
public sealed class Canvas : Visual, IPaintScope
{
    static readonly List<Canvas> enabled = [];

    CanvasMode mode;
    Camera? camera;
    bool isPaintingOwn;

    /// <summary>Where the canvas stood before it filled a camera.</summary>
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

    /// <summary>The camera that it fills; without one, the camera that follows the main one, or else the main one.</summary>
    public Camera? Camera
    {
        get => camera;
        set { camera = value; Fit(); }
    }

    /// <summary>Gives a canvas below another its own place in the drawing order.</summary>
    public bool OverridesSorting;

    /// <summary>False makes everything on it deaf to the pointer.</summary>
    public bool TakesInput = true;

    /// <summary>Pixels for each of its units, when it fills its camera.</summary>
    public float ScaleFactor { get; private set; } = 1;

    /// <summary>False where it is drawn together with the canvas around it.</summary>
    public bool IsRoot => OverridesSorting || ParentCanvas is null;

    /// <summary>True for a canvas below another that is drawn by itself.</summary>
    internal bool IsApart => OverridesSorting && ParentCanvas != null;

    internal static IReadOnlyList<Canvas> All => enabled;

    Canvas? ParentCanvas => Transform.Parent?.Object.GetComponentInParent<Canvas>();

    /// <summary>Whose view decides where its elements appear on the screen.</summary>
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

    /// <summary>The canvas around it leaves out one that is drawn by itself.</summary>
    bool IPaintScope.BeginPaint(Painter painter) => isPaintingOwn || !IsApart;

    void IPaintScope.EndPaint(Painter painter) { }

    /// <summary>It is still dimmed and clipped by what stands above it in the tree.</summary>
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
        // The camera that shows the canvas around it has to see this one as well.
        if (Object.Layer == Layer.Default && ParentCanvas is { } parent) Object.Layer = parent.Object.Layer;
        Fit();
    }

    protected internal override void OnDisable() => enabled.Remove(this);

    /// <summary>Brings every canvas to where its camera looks now.</summary>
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
        // Rounding must not pass for a movement: everything on the canvas would be placed anew in each frame.
        if (Vector3.DistanceSquared(rect.Position, wanted) > 1e-10f) rect.Position = wanted;
        float turn = viewer?.Transform.Rotation ?? 0;
        if (MathF.Abs(rect.Rotation - turn) > 1e-4f) rect.Rotation = turn;
        float scale = cameraHeight * ScaleFactor / Screen.Height / (rect.Parent?.WorldScale.X ?? 1);
        rect.LocalScale = new(scale, scale, scale);
    }

    /// <summary>Code adds a canvas first and then says that it stands in the world.</summary>
    void TakeBackFit()
    {
        if (unfitted is not { } before || Object.Rect is not { } rect) return;
        unfitted = null;
        (rect.SizeDelta, rect.LocalPosition, rect.LocalAngles, rect.LocalScale) = before;
    }
}

/// <summary>Whether a canvas fills its camera's picture, or stands in the world like any other object.</summary>
public enum CanvasMode { FillsCamera, World }

/// <summary>
/// Measures a canvas in units that keep their share of the screen. Switched off, or missing, the canvas is measured in pixels.
/// </summary>
public sealed class CanvasScaler : Component
{
    Vector2 referenceResolution = new(1920, 1080);
    float matchWidthOrHeight = 0.5f;

    /// <summary>The size of the canvas on a screen of this shape.</summary>
    public Vector2 ReferenceResolution
    {
        get => referenceResolution;
        set { referenceResolution = Vector2.Max(value, Vector2.One); Refit(); }
    }

    /// <summary>On screens of other shapes: 0 keeps the width of the canvas, 1 its height, 0.5 weighs both equally.</summary>
    public float MatchWidthOrHeight
    {
        get => matchWidthOrHeight;
        set { matchWidthOrHeight = Math.Clamp(value, 0, 1); Refit(); }
    }

    /// <summary>Pixels for each unit.</summary>
    public float ScaleFor(float width, float height) =>
        MathF.Pow(width / referenceResolution.X, 1 - matchWidthOrHeight) * MathF.Pow(height / referenceResolution.Y, matchWidthOrHeight);

    protected internal override void OnEnable() => Refit();

    protected internal override void OnDisable() => Refit();

    void Refit()
    {
        if (Object is { } holder) holder.GetComponent<Canvas>()?.Fit();
    }
}
