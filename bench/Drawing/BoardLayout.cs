using System.Numerics;
using System.Text;
using SkiaSharp;

namespace Bench;

/// <summary>The scene that both boards draw: a background, 81 cells, 81 pieces with shadows, 150 specks, 30 labels, 40 panels.</summary>
sealed class BoardLayout
{
    public const int Width = 1920, Height = 1080, Side = 9, Cell = 108, Speck = 28, PanelWidth = 200, PanelHeight = 44, FontSize = 26;

    static readonly string[] hues = ["#E84A5F", "#3FA7D6", "#59CD90", "#FAC05E", "#9B5DE5"];

    public readonly Sprite Background = Svg(Width, Height, """
        <defs><linearGradient id="g" x2="1" y2="1">
          <stop stop-color="#20304A"/><stop offset=".5" stop-color="#7A5C8E"/><stop offset="1" stop-color="#E0A070"/>
        </linearGradient></defs>
        <rect width="1920" height="1080" fill="url(#g)"/>
        """);
    public readonly Sprite Square =
        Svg(Cell, Cell, """<rect x="2" y="2" width="104" height="104" rx="11" fill="#fff" fill-opacity=".44"/>""");
    public readonly Sprite Shadow = Svg(Cell, Cell, """
        <defs><radialGradient id="s"><stop offset=".6" stop-opacity=".56"/><stop offset="1" stop-opacity="0"/></radialGradient></defs>
        <circle cx="56" cy="62" r="46" fill="url(#s)"/>
        """);
    public readonly Sprite Panel = Svg(100, PanelHeight, """
        <defs><linearGradient id="p" x2="0" y2="1">
          <stop stop-color="#5A78C8"/><stop offset="1" stop-color="#283C78"/>
        </linearGradient></defs>
        <rect width="100" height="44" rx="12" fill="url(#p)"/>
        """, new(20, 20, 20, 20));
    public readonly Sprite Glow = Svg(Speck, Speck, """
        <defs><radialGradient id="w"><stop stop-color="#fff"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient></defs>
        <circle cx="14" cy="14" r="14" fill="url(#w)"/>
        """);
    public readonly Sprite[] Pieces = [.. hues.Select((hue, i) => Svg(Cell, Cell, $"""
        <defs><radialGradient id="r{i}" cx=".4" cy=".35">
          <stop stop-color="#fff"/><stop offset="1" stop-color="{hue}"/>
        </radialGradient></defs>
        {(i % 2 == 0 ? "<circle cx=\"54\" cy=\"54\" r=\"43\"" : "<rect x=\"13\" y=\"13\" width=\"82\" height=\"82\" rx=\"21\"")}
          fill="url(#r{i})"/>
        """))];

    /// <summary>Top left corners in pixels, with y pointing down.</summary>
    public readonly SKPoint[] Cells = new SKPoint[Side * Side], Specks = new SKPoint[150],
        Labels = new SKPoint[30], Panels = new SKPoint[40];
    public readonly int[] Kinds = new int[Side * Side];
    public readonly Color[] Tints = new Color[150];

    public BoardLayout()
    {
        var random = new Random(5);
        for (int i = 0; i < Cells.Length; i++) (Cells[i], Kinds[i]) = (new(474 + i % Side * Cell, 54 + i / Side * Cell), random.Next(5));
        for (int i = 0; i < Specks.Length; i++)
        {
            Specks[i] = new(random.Next(Width - Speck), random.Next(Height - Speck));
            Tints[i] = Color.Parse(hues[random.Next(5)]).WithAlpha(random.Next(90, 255) / 255f);
        }
        // Two columns on each side of the board.
        for (int i = 0; i < Panels.Length; i++) Panels[i] = new(20 + i % 2 * 216 + i / 20 * 1460, 20 + i % 20 / 2 * 100);
        for (int i = 0; i < Labels.Length; i++) Labels[i] = Panels[i] + new SKPoint(20, 30);
    }

    public static string Word(int label) => $"Moves {label * 37 % 100:00}";

    /// <summary>The centre of a rectangle in world units, with the camera at the origin.</summary>
    public static Vector3 World(SKPoint corner, float width, float height) =>
        new((corner.X + width / 2 - Width / 2f) / Cell, (Height / 2f - corner.Y - height / 2) / Cell, 0);

    static Sprite Svg(int width, int height, string content, Borders border = default) =>
        new(new VectorPicture(new MemoryStream(Encoding.UTF8.GetBytes(
            $"<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 {width} {height}\">{content}</svg>")), "bench"), border: border);
}
