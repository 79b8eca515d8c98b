using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// What visuals draw with. Coordinates are in the current space, that of the visual being painted: its own units, y pointing up, its
/// pivot at (0, 0). Pictures and text always come out upright.
/// </summary>
public sealed partial class Painter
{
    readonly SKRoundRect roundClip = new();

    /// <summary>Which matrix the canvas currently has.</summary>
    enum CanvasSpace { Unknown, Current, Pixels }

    SKCanvas target = null!;
    Matrix3x2 worldToPixels;
    SKMatrix space = SKMatrix.Identity;
    CanvasSpace canvasSpace;
    SKRectI visible;

    /// <summary>Whether this is a dry run that only finds out what is ready.</summary>
    bool isTrial;

    internal Painter() { }

    internal Painter(SKCanvas target, Matrix3x2 worldToPixels, bool isOnGpu, Layer layers = Layer.All) =>
        Begin(target, worldToPixels, isOnGpu, layers);

    /// <summary>Whether the GPU draws; some techniques that are fast there are slow on the CPU.</summary>
    public bool IsOnGpu { get; private set; }

    /// <summary>The layers that the camera shows.</summary>
    public Layer Layers { get; private set; }

    /// <summary>Whether this is a one-off picture: everything is drawn sharply right away, and nothing is left for later frames.</summary>
    public bool IsPhoto { get; internal set; }

    /// <summary>
    /// Pictures fainter than this are left out while they are first rendered in the background: for a frame or two, nobody misses
    /// something that is only just fading in. At 0 nothing is left out, above 1 anything may be.
    /// </summary>
    internal float WaitsBelow { get; set; }

    internal bool MayWait(float opacity) => opacity < WaitsBelow;

    /// <summary>Whether anything was left out for that reason since the painter began.</summary>
    internal bool HasLeftOut { get; set; }

    /// <summary>Whether the camera is still. Pictures are then aligned to whole pixels, where they are sharpest.</summary>
    internal bool IsResting { get; set; } = true;

    /// <summary>The surface drawn to, for shaders that read it; null if only a canvas is known.</summary>
    internal SKSurface? Surface { get; set; }

    /// <summary>The combined opacity of all enclosing groups. The painter's own methods apply it automatically.</summary>
    public float Opacity { get; private set; } = 1;

    /// <summary>Begins a camera's picture.</summary>
    internal void Begin(SKCanvas canvas, Matrix3x2 worldToPixels, bool isOnGpu, Layer layers)
    {
        (target, this.worldToPixels, IsOnGpu, Layers) = (canvas, worldToPixels, isOnGpu, layers);
        Opacity = 1;
        HasLeftOut = false;
        this.layers = 0;
        SurfacePixels = null;
        canvasSpace = CanvasSpace.Unknown;
        target.GetDeviceClipBounds(out visible);
    }

    /// <summary>Draws whatever is still batched.</summary>
    internal void Finish()
    {
        FlushBatch();
        target.ResetMatrix();
        canvasSpace = CanvasSpace.Unknown;
    }

    /// <summary>
    /// For anything the painter has no method for. It draws in the current space, but with y pointing down: negate y. Apply
    /// <see cref="Opacity"/> yourself, and restore the matrix and clip afterwards.
    /// </summary>
    public SKCanvas Canvas
    {
        get
        {
            FlushBatch();
            if (canvasSpace != CanvasSpace.Current)
            {
                target.SetMatrix(in space);
                canvasSpace = CanvasSpace.Current;
            }
            return target;
        }
    }

    /// <summary>The canvas in pixel coordinates.</summary>
    SKCanvas PixelCanvas
    {
        get
        {
            if (canvasSpace != CanvasSpace.Pixels)
            {
                target.ResetMatrix();
                canvasSpace = CanvasSpace.Pixels;
            }
            return target;
        }
    }

    /// <summary>Pixels per unit of the current space, for choosing a suitable resolution.</summary>
    public float PixelsPerUnit => MathF.Sqrt(MathF.Abs(space.ScaleX * space.ScaleY - space.SkewX * space.SkewY));

    /// <summary>Makes an object's space the current one.</summary>
    public void Enter(Transform transform) => Enter(transform.LocalToWorld);

    /// <summary>Makes any space the current one, given its transform to the world.</summary>
    public void Enter(in Matrix4x4 localToWorld)
    {
        // Skia's y points down, and so does the space it draws in, while the world's y points up.
        var m = new Matrix3x2(localToWorld.M11, localToWorld.M12, -localToWorld.M21, -localToWorld.M22, localToWorld.M41,
            localToWorld.M42) * worldToPixels;
        space = new SKMatrix(m.M11, m.M21, m.M31, m.M12, m.M22, m.M32, 0, 0, 1);
        // Rounding errors must not count as a rotation.
        float noise = 1e-5f * (MathF.Abs(space.ScaleX) + MathF.Abs(space.ScaleY));
        if (MathF.Abs(space.SkewX) < noise && MathF.Abs(space.SkewY) < noise) space.SkewX = space.SkewY = 0;
        if (canvasSpace == CanvasSpace.Current) canvasSpace = CanvasSpace.Unknown;
    }

    /// <summary>Fades everything painted until <see cref="PopOpacity"/> gets the value returned here.</summary>
    public float PushOpacity(float opacity)
    {
        float before = Opacity;
        Opacity = before * Math.Clamp(opacity, 0, 1);
        return before;
    }

    public void PopOpacity(float before) => Opacity = before;

    /// <summary>Draws nothing outside this rectangle until <see cref="PopClip"/>.</summary>
    public void PushClip(Rectangle inside, float cornerRadius = 0)
    {
        var canvas = Canvas;
        canvas.Save();
        if (cornerRadius > 0)
        {
            roundClip.SetRect(Down(inside), cornerRadius, cornerRadius);
            canvas.ClipRoundRect(roundClip, SKClipOperation.Intersect, antialias: true);
        }
        else canvas.ClipRect(Down(inside), SKClipOperation.Intersect, antialias: space.SkewX != 0);
        canvas.GetDeviceClipBounds(out visible);
    }

    public void PopClip()
    {
        FlushBatch();
        target.Restore();
        canvasSpace = CanvasSpace.Unknown;
        target.GetDeviceClipBounds(out visible);
    }

    /// <summary>Whether a rectangle in the current space lies entirely outside the visible area.</summary>
    public bool IsOutside(Rectangle at)
    {
        var centre = PixelAt(at.Center);
        float halfWidth = (MathF.Abs(space.ScaleX) * at.Width + MathF.Abs(space.SkewX) * at.Height) / 2 + 1;
        float halfHeight = (MathF.Abs(space.SkewY) * at.Width + MathF.Abs(space.ScaleY) * at.Height) / 2 + 1;
        return centre.X + halfWidth < visible.Left || centre.X - halfWidth > visible.Right
            || centre.Y + halfHeight < visible.Top || centre.Y - halfHeight > visible.Bottom;
    }

    /// <summary>Converts a point in the current space to pixels, with y pointing down.</summary>
    Vector2 PixelAt(Vector2 point) => new(
        space.ScaleX * point.X - space.SkewX * point.Y + space.TransX,
        space.SkewY * point.X - space.ScaleY * point.Y + space.TransY);

    internal void PaintOne(Visual visual)
    {
        Enter(visual.Transform);
        if (visual.LocalBounds is { } bounds && IsOutside(bounds)) return;
        if (!IsPhoto) visual.MarkSeen();
        int before = target.SaveCount, layersBefore = layers;
        float opacity = Opacity;
        try { visual.Paint(this); }
        catch (Exception error)
        {
            visual.ReportFailure(error);
            // Clips and layers it left open must not affect what follows.
            FlushBatch();
            target.RestoreToCount(before);
            (Opacity, layers, JoinsNeighbours, canvasSpace) = (opacity, layersBefore, false, CanvasSpace.Unknown);
            target.GetDeviceClipBounds(out visible);
        }
    }

    /// <summary>The same rectangle with y pointing down.</summary>
    static SKRect Down(Rectangle rect) => new(rect.Left, -rect.Top, rect.Right, -rect.Bottom);

    /// <summary>Paints an object and everything below it in tree order, as canvases do.</summary>
    public void PaintTree(SceneObject root)
    {
        if (!root.ActiveInHierarchy) return;
        var components = root.Components;
        int begun = 0;
        bool isShown = true;
        for (; isShown && begun < components.Count; begun++)
        {
            if (components[begun] is not IPaintScope scope || !components[begun].IsActiveAndEnabled) continue;
            Enter(root.Transform);
            isShown = scope.BeginPaint(this);
        }
        if (isShown)
        {
            PaintOwn(root);
            PaintBelow(root);
        }
        else begun--;       // the scope that returned false has nothing to end
        while (--begun >= 0)
            if (components[begun] is IPaintScope scope && components[begun].IsActiveAndEnabled)
            {
                Enter(root.Transform);
                scope.EndPaint(this);
            }
    }

    /// <summary>Whether an object and everything below it can be painted completely. Starts rendering pictures that aren't ready.</summary>
    internal bool IsReady(SceneObject root)
    {
        if (isTrial || !MayWait(0)) return true;
        using var nowhere = new SKNoDrawCanvas((int)Screen.WindowSize.X, (int)Screen.WindowSize.Y);
        var trial = new Painter(nowhere, worldToPixels, IsOnGpu, Layers) { WaitsBelow = float.MaxValue, isTrial = true };
        trial.PaintTree(root);
        trial.Finish();
        HasLeftOut |= trial.HasLeftOut;
        return !trial.HasLeftOut;
    }

    /// <summary>Paints what lies below an object, but not the object itself.</summary>
    public void PaintBelow(SceneObject parent)
    {
        for (int i = 0; i < parent.Transform.ChildCount; i++) PaintTree(parent.Transform.GetChild(i).Object);
    }

    void PaintOwn(SceneObject at)
    {
        // Within a canvas, only explicitly chosen layers count, so that not every label has to be put on the interface layer.
        if (at.Layer != Layer.Default && (at.Layer & Layers) == 0) return;
        var components = at.Components;
        for (int i = 0; i < components.Count; i++)
            if (components[i] is Visual { IsActiveAndEnabled: true, PaintsTree: false } visual) PaintOne(visual);
    }

    /// <summary>Draws shaped text, its first baseline starting at a point. Reuse the blob and the paints until the text changes.</summary>
    /// <param name="stroke">Drawn first, so that it shows only around the letters.</param>
    public void DrawText(SKTextBlob blob, float x, float y, SKPaint fill, SKPaint? stroke = null)
    {
        if (Opacity <= 0) return;
        var canvas = Canvas;
        if (stroke != null) DrawDimmed(canvas, blob, x, y, stroke);
        DrawDimmed(canvas, blob, x, y, fill);
    }

    void DrawDimmed(SKCanvas canvas, SKTextBlob blob, float x, float y, SKPaint ink)
    {
        if (Opacity >= 1) { canvas.DrawText(blob, x, -y, ink); return; }
        var full = ink.Color;
        ink.Color = full.WithAlpha((byte)(full.Alpha * Opacity + 0.5f));   // dims gradients as well
        canvas.DrawText(blob, x, -y, ink);
        ink.Color = full;
    }

    readonly SKPaint ribbonPaint = new() { Color = SKColors.White };

    /// <summary>Draws a band whose colours already include the opacity.</summary>
    internal void DrawRibbon(Ribbon ribbon, Material? material)
    {
        ribbonPaint.BlendMode = material is { Blend: Blend.Add } ? SKBlendMode.Plus : SKBlendMode.SrcOver;
        ribbon.Paint(Canvas, ribbonPaint);
    }
}

/// <summary>
/// A component that affects how its object and everything below it are painted within a canvas, by fading, clipping or masking them.
/// </summary>
public interface IPaintScope
{
    /// <summary>Called before the object is painted, in the object's space.</summary>
    /// <returns>False to skip the object and everything below it; <see cref="EndPaint"/> isn't called then.</returns>
    bool BeginPaint(Painter painter);

    /// <summary>Called after everything below has been painted, to undo what <see cref="BeginPaint"/> began.</summary>
    void EndPaint(Painter painter);
}

/// <summary>What a frame is drawn to: the window's canvas, on the GPU or the CPU.</summary>
/// <param name="Pixels">The surface's pixels in memory, if they never move.</param>
sealed record DrawTarget(SKCanvas Canvas, bool IsOnGpu, SKSurface? Surface = null, SKPixmap? Pixels = null);

/// <summary>How new colours combine with those already there: by covering them, or by adding their light.</summary>
public enum Blend { Cover, Add }
