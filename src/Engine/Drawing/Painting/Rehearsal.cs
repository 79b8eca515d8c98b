using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// The first time something is drawn in a new way, the GPU has to compile a shader, which delays the frame: a level's first bomb would
/// stutter. So each of the first frames, while the game loads, also draws one thing off-screen.
/// </summary>
static class Rehearsal
{
    const int Side = 64;

    static IEnumerator<Action<Painter>>? acts;
    static SKSurface? stage;

    /// <summary>Starts over, for a GPU that hasn't compiled anything yet.</summary>
    public static void Begin(GRContext gpu)
    {
        End();
        stage = SKSurface.Create(gpu, true, new SKImageInfo(Side, Side, SKImageInfo.PlatformColorType, SKAlphaType.Premul), 0,
            GRSurfaceOrigin.BottomLeft);
        acts = Acts().GetEnumerator();
    }

    /// <summary>Draws the next thing, if any is left. Called after each frame.</summary>
    public static void Step()
    {
        if (acts is null || stage is null) return;
        if (!acts.MoveNext()) { End(); return; }
        // One unit is one pixel, and the world's origin is the centre of the stage.
        var view = Matrix3x2.CreateScale(1, -1) * Matrix3x2.CreateTranslation(Side / 2, Side / 2);
        var painter = new Painter(stage.Canvas, view, isOnGpu: true) { Surface = stage };
        painter.Enter(Matrix4x4.Identity);
        acts.Current(painter);
        painter.Finish();
        stage.Flush(submit: true);
    }

    public static void End()
    {
        acts?.Dispose();
        stage?.Dispose();
        acts = null;
        stage = null;
    }

    static IEnumerable<Action<Painter>> Acts()
    {
        // One with a transparent edge and one without, which is smoothed; large ones stay outside the atlas.
        Sprite[] sprites = [Make(24, 2), Make(24, 0), Make(TextureAtlas.LargestSide + 8, 2), Make(TextureAtlas.LargestSide + 8, 0)];
        Sprite inAtlas = sprites[0], alone = sprites[^1];
        yield return static _ => { };       // don't delay the very first frame
        // Small ones are packed into the atlas before the next frame.
        yield return p => { foreach (var sprite in sprites) p.DrawSprite(sprite, new(-12, -12, 24, 24), Color.White); };
        Material?[] blends = [null, new("", Blend.Add)];
        foreach (var blend in blends)
            foreach (var sprite in sprites)
                foreach (var tint in (Color[])[Color.White, new(1, 0.5f, 0.5f, 0.5f)])
                    yield return p => DrawInAllShapes(p, sprite, tint, blend);
        foreach (var name in Shader.Names.Append(Painter.Blur).Append(Painter.BlurBehind))
        {
            var material = new Material(name);
            material.SetFloat("_Size", 4);
            yield return p => p.DrawSprite(inAtlas, new(-12, -12, 24, 24), Color.White, material: material);
        }
        foreach (float size in (float[])[24, 200])
            foreach (var stroke in (Color[])[Color.Clear, Color.Black])
                foreach (float turn in (float[])[0, 10])
                    yield return p =>
                        Paint<Label>(p, turn, label => (label.Text, label.FontSize, label.StrokeColor) = ("Ag", size, stroke));
        var gradient = new TextMaterial { GradientTop = Color.Black, ShadowColor = Color.Black, StrokeWidth = 0.1f };
        yield return p =>
            Paint<Label>(p, 0, label => (label.Text, label.TextMaterial, label.Color) = ("Ag", gradient, Color.White.WithAlpha(0.5f)));
        foreach (var lower in (Color?[])[null, Color.Black])
            yield return p =>
                Paint<Shape>(p, 0,
                    shape => (shape.CornerRadius, shape.LowerColor, shape.OutlineColor, shape.OutlineWidth) = (8, lower, Color.Black, 2));
        foreach (var blend in blends)
            yield return p => Paint<LineRenderer>(p, 0, line =>
                (line.Points, line.StartWidth, line.EndColor, line.Material) = ([new(-9, 0, 0), new(9, 5, 0)], 4, Color.Clear, blend));
        yield return p =>
        {
            p.BeginMask();
            p.DrawSprite(inAtlas, new(-12, -12, 24, 24), Color.White);
            p.EndMask(alone, new(-9, -9, 18, 18));
            p.BeginLayer(0.5f);
            p.DrawSprite(alone, new(-12, -12, 24, 24), Color.White);
            p.EndLayer();
        };
        foreach (var sprite in sprites) EngineObject.Destroy(sprite);
    }

    /// <summary>Upright, rotated, mirrored, stretched, in part and clipped at an edge.</summary>
    static void DrawInAllShapes(Painter painter, Sprite sprite, Color tint, Material? blend)
    {
        var size = sprite.PixelSize;
        var own = Rectangle.Around(default, size);
        painter.DrawRect(new(0, 0, 5, 5), tint);
        painter.DrawSprite(sprite, own, tint, material: blend);
        painter.DrawSprite(sprite, own, tint, flipX: true, material: blend);
        painter.DrawSprite(sprite, Rectangle.Around(default, size * new Vector2(0.7f, 1.2f)), tint, material: blend);
        painter.DrawSprite(sprite, Rectangle.Around(default, size * 0.3f), tint, material: blend);
        painter.DrawFilled(sprite, own, tint, Fill.Clockwise, 0.6f, blend);
        painter.DrawStamps(sprite, [new(default, size, 30, tint)], blend?.Blend ?? Blend.Cover);
        painter.PushClip(new(-5.5f, -5.5f, 11, 11));
        painter.DrawSprite(sprite, own, tint, material: blend);
        painter.PopClip();
        painter.Enter(Matrix4x4.CreateRotationZ(0.5f));
        painter.DrawSprite(sprite, own, tint, material: blend);
        painter.DrawSprite(sprite, own, tint, flipX: true, material: blend);
        painter.DrawSprite(sprite, new(-15, -0.3f, 30, 0.6f), tint, material: blend);       // thinner than a pixel
        painter.DrawRect(own, tint);
    }

    static void Paint<T>(Painter painter, float turn, Action<T> prepare) where T : Visual, new()
    {
        var holder = new SceneObject("Rehearsal", isInterface: true, isLive: false);
        holder.Transform.LocalRotation = turn;
        var visual = holder.AddComponent<T>();
        prepare(visual);
        painter.PaintOne(visual);
        EngineObject.Destroy(holder);
    }

    static Sprite Make(int side, int edge)
    {
        using var surface = SKSurface.Create(new SKImageInfo(side, side, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        using var paint = new SKPaint { Color = SKColors.White };
        surface.Canvas.Clear(SKColors.Transparent);
        surface.Canvas.DrawRect(edge, edge, side - 2 * edge, side - 2 * edge, paint);
        return new(new BitmapPicture(surface.Snapshot(), "Rehearsal")) { OwnsPicture = true };
    }
}
