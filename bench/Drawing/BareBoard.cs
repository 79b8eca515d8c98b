using SkiaSharp;

namespace Bench;

/// <summary>Draws the scene directly, by the fastest methods that measurements have found.</summary>
sealed class BareBoard
{
    static readonly SKSamplingOptions nearest = new(SKFilterMode.Nearest);

    readonly BoardLayout layout;
    readonly GRContext? gpu;
    readonly SKImage board, panel, atlas, speck, shadow;
    readonly SKImage[] pieces, tinted;
    readonly SKRect[] parts, speckParts;
    readonly SKRotationScaleMatrix[] places, speckPlaces;
    readonly SKColor[] tints;
    readonly SKTextBlob[] words;
    readonly SKPaint plain = new(), ink = new() { Color = SKColors.White, IsAntialias = true }, dimmed = new();

    public BareBoard(BoardLayout layout, GRContext? gpu)
    {
        this.layout = layout;
        this.gpu = gpu;
        const int cell = BoardLayout.Cell, slot = cell + 2;
        board = Picture(BoardLayout.Width, BoardLayout.Height, canvas =>
        {
            canvas.DrawImage(layout.Background.Picture.Render(BoardLayout.Width, BoardLayout.Height), 0, 0, nearest);
            foreach (var at in layout.Cells) canvas.DrawImage(layout.Square.Picture.Render(cell, cell), at.X, at.Y, nearest);
        });
        pieces = [.. layout.Pieces.Select(p => Own(p.Picture.Render(cell, cell)))];
        shadow = Own(layout.Shadow.Picture.Render(cell, cell));
        panel = Own(layout.Panel.Stretch(new(BoardLayout.PanelWidth, BoardLayout.PanelHeight), true)
            .Picture.Render(BoardLayout.PanelWidth, BoardLayout.PanelHeight));
        speck = Own(layout.Glow.Picture.Render(BoardLayout.Speck, BoardLayout.Speck));
        tints = [.. layout.Tints.Select(t => t.ToSkia())];
        tinted = [.. layout.Tints.Select(t => t.WithAlpha(1).ToSkia()).Distinct()
            .Select(t => Picture(BoardLayout.Speck, BoardLayout.Speck, canvas =>
        {
            using var paint = new SKPaint { ColorFilter = SKColorFilter.CreateBlendMode(t, SKBlendMode.Modulate) };
            canvas.DrawImage(layout.Glow.Picture.Render(BoardLayout.Speck, BoardLayout.Speck), 0, 0, nearest, paint);
        }))];
        atlas = Picture(slot * 6, slot, canvas =>
        {
            for (int i = 0; i < 6; i++)
                canvas.DrawImage((i < 5 ? layout.Pieces[i] : layout.Shadow).Picture.Render(cell, cell), i * slot + 1, 1, nearest);
        });
        SKRect Part(int kind) => SKRect.Create(kind * slot + 1, 1, cell, cell);
        int count = layout.Cells.Length;
        parts = [.. Enumerable.Range(0, 2 * count).Select(i => Part(i < count ? 5 : layout.Kinds[i - count]))];
        places = [.. Enumerable.Range(0, 2 * count)
            .Select(i => new SKRotationScaleMatrix(1, 0, layout.Cells[i % count].X, layout.Cells[i % count].Y))];
        speckParts = [.. layout.Specks.Select(_ => SKRect.Create(BoardLayout.Speck, BoardLayout.Speck))];
        speckPlaces = [.. layout.Specks.Select(s => new SKRotationScaleMatrix(1, 0, s.X, s.Y))];
        var font = new SKFont(SKTypeface.FromFile(Path.Combine(AppContext.BaseDirectory, "fonts", "OpenSans-Bold.ttf")),
            BoardLayout.FontSize) { Subpixel = true, Edging = SKFontEdging.Antialias };
        words = [.. layout.Labels.Select((_, i) => SKTextBlob.Create(BoardLayout.Word(i), font)!)];
    }

    public void Draw(SKCanvas canvas)
    {
        canvas.DrawImage(board, 0, 0, nearest);
        if (gpu != null)
        {
            canvas.DrawAtlas(atlas, parts, places, nearest, plain);
            foreach (var at in layout.Panels) canvas.DrawImage(panel, at.X, at.Y, nearest);
            canvas.DrawAtlas(speck, speckParts, speckPlaces, tints, SKBlendMode.Modulate, nearest, plain);
        }
        else
        {
            foreach (var at in layout.Cells) canvas.DrawImage(shadow, at.X, at.Y, nearest);
            for (int i = 0; i < layout.Cells.Length; i++)
                canvas.DrawImage(pieces[layout.Kinds[i]], layout.Cells[i].X, layout.Cells[i].Y, nearest);
            foreach (var at in layout.Panels) canvas.DrawImage(panel, at.X, at.Y, nearest);
            for (int i = 0; i < layout.Specks.Length; i++)
            {
                dimmed.Color = new SKColor(0, 0, 0, tints[i].Alpha);
                canvas.DrawImage(tinted[i % tinted.Length], layout.Specks[i].X, layout.Specks[i].Y, nearest, dimmed);
            }
        }
        for (int i = 0; i < words.Length; i++) canvas.DrawText(words[i], layout.Labels[i].X, layout.Labels[i].Y, ink);
    }

    SKImage Own(SKImage image) => gpu == null ? image : image.ToTextureImage(gpu, false);

    SKImage Picture(int width, int height, Action<SKCanvas> paint)
    {
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        surface.Canvas.Clear(SKColors.Transparent);
        paint(surface.Canvas);
        return Own(surface.Snapshot());
    }
}
