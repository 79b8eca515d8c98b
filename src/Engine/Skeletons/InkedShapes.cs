using System.Numerics;
using SkiaSharp;
using Svg.Skia;
using Model = ShimSkiaSharp;

namespace Engine;

/// <summary>The shapes of a drawing, which can be recoloured without reading the file again.</summary>
sealed class InkedShapes
{
    /// <summary>Replaces <c>currentColor</c> when the file is read. No artist would pick it, so it marks what can be recoloured.</summary>
    public static readonly Color Marker = Color.Parse("#01FE03");

    /// <summary>Tall hair and hats reach above the canvas, by at most this share of its height.</summary>
    const float Headroom = 0.1f;

    readonly Model.SKPicture shapes;
    readonly SKSvgSettings settings;
    readonly List<Action<SKColor>> open = [];

    /// <param name="document">Loaded with <see cref="Marker"/> as its colour. Only its shapes are kept, a small part of it.</param>
    public InkedShapes(SKSvg document, Vector2 size, Color ownInk)
    {
        (shapes, settings, Size, OwnInk) = (document.Model!, document.Settings, size, ownInk);
        FindOpenPaints(shapes);
        // A recording with an R-tree knows the bounds of its shapes.
        using var recorder = new SKPictureRecorder();
        var reach = new SKRect(0, -size.Y * Headroom, size.X, size.Y);
        document.SkiaModel.Draw(shapes, recorder.BeginRecording(reach, useRTree: true));
        using var measured = recorder.EndRecording();
        Bounds = measured.CullRect;
    }

    /// <summary>The size of its canvas.</summary>
    public Vector2 Size { get; }

    /// <summary>The file's own value of <c>currentColor</c>.</summary>
    public Color OwnInk { get; }

    public SKRect Bounds { get; }

    public SKPicture In(Color ink)
    {
        foreach (var set in open) set(ink.ToSkia());
        return new SkiaModel(settings).ToSKPicture(shapes)!;
    }

    void FindOpenPaints(Model.SKPicture picture)
    {
        foreach (var command in picture.Commands ?? [])
            if (command is Model.DrawPictureCanvasCommand { Picture: { } inner }) FindOpenPaints(inner);
            else if (command is Model.DrawPathCanvasCommand { Paint: { } paint }) NoteIfOpen(paint);
    }

    void NoteIfOpen(Model.SKPaint paint)
    {
        if (paint.Color is { } plain && IsMarker(plain)) open.Add(ink => paint.Color = With(ink, plain.Alpha));
        if (paint.Shader is Model.ColorShader shader && IsMarker(shader.Color))
            open.Add(ink => paint.Shader = shader with { Color = With(ink, shader.Color.Alpha) });
        var stops = (paint.Shader as Model.LinearGradientShader)?.Colors
            ?? (paint.Shader as Model.RadialGradientShader)?.Colors
            ?? (paint.Shader as Model.TwoPointConicalGradientShader)?.Colors;
        foreach (var (index, stop) in stops?.Index() ?? [])
            if (IsMarker(stop)) open.Add(ink => stops![index] = new(ink.Red / 255f, ink.Green / 255f, ink.Blue / 255f, stop.Alpha));
    }

    static bool IsMarker(Model.SKColorF colour) => new Color(colour.Red, colour.Green, colour.Blue).ToSkia() == Marker.ToSkia();

    static Model.SKColor With(SKColor ink, byte alpha) => new(ink.Red, ink.Green, ink.Blue, alpha);
}
