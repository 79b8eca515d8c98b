using SkiaSharp;

namespace Engine;

/// <summary>
/// Caches a picture rotated, mirrored or stretched, as finished pixels. On the CPU, transforming a picture takes about ten times
/// as long as copying it, so a picture that keeps its shape is transformed only once.
/// </summary>
sealed class BentPixels : IDisposable
{
    const int MostShapes = 8, FramesUntilMade = 2;

    /// <summary>Larger pictures are transformed in the background.</summary>
    const int FewPixels = 128 * 128;

    /// <summary>A part of the picture and its transform: how its two axes run on screen, in pixels per pixel.</summary>
    public readonly record struct Shape(SKImage Picture, SKRect From, float XToX, float XToY, float YToX, float YToY);

    sealed class Entry
    {
        public Shape Shape;
        public int First, Last;
        public Task<SKImage>? Bending;

        public SKImage? Pixels => Bending is { IsCompletedSuccessfully: true } ? Bending.Result : null;
    }

    readonly List<Entry> entries = [];

    /// <summary>How many shapes have been rendered, or are being rendered.</summary>
    public int Count { get; private set; }

    /// <summary>The transformed picture, centred; null until the shape has stayed the same for a few frames.</summary>
    public SKImage? Find(in Shape shape)
    {
        foreach (var entry in entries)
        {
            if (entry.Shape != shape) continue;
            if (entry.Last < Rasters.Frame - 1 && entry.Bending is null) entry.First = Rasters.Frame;
            entry.Last = Rasters.Frame;
            if (entry.Bending is null && Rasters.Frame - entry.First >= FramesUntilMade) (entry.Bending, Count) = (Bend(shape), Count + 1);
            return entry.Pixels;
        }
        var free = entries.Count < MostShapes ? null : entries[0];
        foreach (var entry in entries)
            if (free != null && entry.Last < free.Last) free = entry;
        if (free is null) entries.Add(free = new());
        else if (free.Last >= Rasters.Frame - 1) return null;      // more shapes at once than are worth caching
        if (free.Bending != null) Count--;
        free.Pixels?.Dispose();
        (free.Shape, free.First, free.Last, free.Bending) = (shape, Rasters.Frame, Rasters.Frame, null);
        return null;
    }

    static Task<SKImage> Bend(in Shape shape)
    {
        var from = shape.From;
        int width = (int)MathF.Ceiling(MathF.Abs(shape.XToX) * from.Width + MathF.Abs(shape.YToX) * from.Height) + 2;
        int height = (int)MathF.Ceiling(MathF.Abs(shape.XToY) * from.Width + MathF.Abs(shape.YToY) * from.Height) + 2;
        using var recorder = new SKPictureRecorder();
        var canvas = recorder.BeginRecording(SKRect.Create(width, height));
        canvas.SetMatrix(new SKMatrix(shape.XToX, shape.YToX, width / 2f, shape.XToY, shape.YToY, height / 2f, 0, 0, 1));
        using var paint = new SKPaint { IsAntialias = true };
        canvas.DrawImage(shape.Picture, from, SKRect.Create(-from.Width / 2, -from.Height / 2, from.Width, from.Height),
            new SKSamplingOptions(SKFilterMode.Linear), paint);
        return Recordings.Draw(recorder.EndRecording(), width, height, isUrgent: width * height <= FewPixels);
    }

    public void Dispose()
    {
        foreach (var entry in entries) entry.Pixels?.Dispose();
        entries.Clear();
    }
}
