using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// What visuals draw with. Places are given in the current space, that of the visual being painted: its own units, y
/// upwards, its pivot at (0, 0). Pictures and text always come out upright.
/// </summary>
public sealed partial class Painter
{
    readonly SKCanvas target;
    readonly Matrix3x2 worldToPixels;
    SKMatrix space = SKMatrix.Identity;
    bool isSpaceSet;

    internal Painter(SKCanvas target, Matrix3x2 worldToPixels, bool isOnGpu, Layer layers = Layer.All)
    {
        this.target = target;
        this.worldToPixels = worldToPixels;
        IsOnGpu = isOnGpu;
        Layers = layers;
    }

    /// <summary>Whether the graphics card draws; some ways that are fast there are slow on the processor.</summary>
    public bool IsOnGpu { get; }

    /// <summary>The layers that the camera shows.</summary>
    public Layer Layers { get; }

    /// <summary>The opacity of all groups around what is being painted; what is drawn through the painter takes it by itself.</summary>
    public float Opacity { get; private set; } = 1;

    /// <summary>
    /// For whatever the painter has no operation for. It draws in the current space, but with y downwards as usual for it:
    /// negate y. Apply <see cref="Opacity"/> yourself, and leave matrix and clip as they were.
    /// </summary>
    public SKCanvas Canvas
    {
        get
        {
            if (!isSpaceSet)
            {
                target.SetMatrix(space);
                isSpaceSet = true;
            }
            return target;
        }
    }

    /// <summary>How many pixels one unit of the current space takes, for choosing a fitting sharpness.</summary>
    public float PixelsPerUnit => MathF.Sqrt(MathF.Abs(space.ScaleX * space.ScaleY - space.SkewX * space.SkewY));

    /// <summary>Goes on in the space of an object.</summary>
    public void Enter(Transform transform) => Enter(transform.LocalToWorld);

    /// <summary>Goes on in any space that leads to the world's.</summary>
    public void Enter(in Matrix4x4 localToWorld)
    {
        // Skia's y points down: so does the space that it draws in, while the world's y points up.
        var m = new Matrix3x2(localToWorld.M11, localToWorld.M12, -localToWorld.M21, -localToWorld.M22, localToWorld.M41, localToWorld.M42) * worldToPixels;
        space = new SKMatrix(m.M11, m.M21, m.M31, m.M12, m.M22, m.M32, 0, 0, 1);
        isSpaceSet = false;
    }

    /// <summary>Dims all that is painted until <see cref="PopOpacity"/> gets the value returned here.</summary>
    public float PushOpacity(float opacity)
    {
        float before = Opacity;
        Opacity = before * Math.Clamp(opacity, 0, 1);
        return before;
    }

    public void PopOpacity(float before) => Opacity = before;

    /// <summary>Draws nothing outside this rectangle until <see cref="PopClip"/>.</summary>
    public void PushClip(Rectangle inside)
    {
        var canvas = Canvas;
        canvas.Save();
        canvas.ClipRect(Down(inside), SKClipOperation.Intersect, antialias: space.SkewX != 0);
    }

    public void PopClip()
    {
        target.Restore();
        isSpaceSet = false;
    }

    /// <summary>Collects all that is painted until <see cref="EndMask"/>, which keeps only what lies under a picture.</summary>
    public void BeginMask() => Canvas.SaveLayer();

    /// <param name="inside">False keeps what does not lie under the picture.</param>
    public void EndMask(Sprite? mask, Rectangle at, bool inside = true)
    {
        using var cut = new SKPaint { BlendMode = inside ? SKBlendMode.DstIn : SKBlendMode.DstOut };
        var canvas = Canvas;
        canvas.SaveLayer(cut);
        float before = Opacity;
        Opacity = 1;
        DrawSprite(mask, at, Color.White);
        Opacity = before;
        target.Restore();
        target.Restore();
        isSpaceSet = false;
    }

    /// <summary>Paints an object and all below it in tree order, as canvases do.</summary>
    public void PaintTree(SceneObject root)
    {
        if (!root.ActiveInHierarchy) return;
        var components = root.Components;
        int begun = 0;
        bool isShown = true;
        for (; begun < components.Count; begun++)
        {
            if (components[begun] is not IPaintScope { } scope || !components[begun].IsActiveAndEnabled) continue;
            Enter(root.Transform);
            if (scope.BeginPaint(this)) continue;
            isShown = false;
            break;
        }
        if (isShown)
        {
            PaintOwn(root);
            PaintBelow(root);
        }
        while (--begun >= 0)
            if (components[begun] is IPaintScope scope && components[begun].IsActiveAndEnabled)
            {
                Enter(root.Transform);
                scope.EndPaint(this);
            }
    }

    /// <summary>Paints what lies below an object, but not the object itself.</summary>
    public void PaintBelow(SceneObject parent)
    {
        for (int i = 0; i < parent.Transform.ChildCount; i++) PaintTree(parent.Transform.GetChild(i).Object);
    }

    void PaintOwn(SceneObject at)
    {
        if ((at.Layer & Layers) == 0) return;
        var components = at.Components;
        for (int i = 0; i < components.Count; i++)
            if (components[i] is Visual { IsActiveAndEnabled: true, PaintsTree: false } visual) PaintOne(visual);
    }

    internal void PaintOne(Visual visual)
    {
        Enter(visual.Transform);
        try { visual.Paint(this); }
        catch (Exception error) { EngineLog.Exception(error, visual); }
    }

    /// <summary>The same rectangle with y downwards.</summary>
    static SKRect Down(Rectangle rect) => new(rect.Left, -rect.Top, rect.Right, -rect.Bottom);
}
