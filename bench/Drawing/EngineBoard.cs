namespace Bench;

/// <summary>The scene as a game would build it, with one object per item.</summary>
static class EngineBoard
{
    static readonly List<Transform> pieces = [];
    static Specks specks = null!;

    public static void Build(BoardLayout layout)
    {
        const int cell = BoardLayout.Cell;
        new SceneObject("Camera") { Tag = Camera.MainTag }.AddComponent<Camera>();
        var floor = new SceneObject("Floor");
        Put(floor, layout.Background, default, BoardLayout.Width, BoardLayout.Height, 0);
        foreach (var at in layout.Cells) Put(floor, layout.Square, at, cell, cell, 1);
        floor.AddComponent<BakedLayer>().SortingLayer = SortingLayer.Background;

        var holder = new SceneObject("Pieces");
        for (int i = 0; i < layout.Cells.Length; i++)
        {
            pieces.Add(Put(holder, layout.Shadow, layout.Cells[i], cell, cell, 0));
            pieces.Add(Put(holder, layout.Pieces[layout.Kinds[i]], layout.Cells[i], cell, cell, 1));
        }

        var canvas = new SceneObject("Canvas", isInterface: true);
        canvas.AddComponent<Canvas>().SortingOrder = 2;
        for (int i = 0; i < layout.Panels.Length; i++)
        {
            var panel = new SceneObject("Panel", canvas, isInterface: true);
            panel.Rect!.Place($"top-left {layout.Panels[i].X} {-layout.Panels[i].Y} {BoardLayout.PanelWidth}x{BoardLayout.PanelHeight}");
            panel.AddComponent<Image>().Sprite = layout.Panel;
        }
        for (int i = 0; i < layout.Labels.Length; i++)
        {
            var word = new SceneObject("Word", canvas, isInterface: true);
            word.Rect!.Place($"top-left {layout.Labels[i].X} {-layout.Labels[i].Y + BoardLayout.FontSize} 160x40");
            var label = word.AddComponent<Label>();
            (label.FontSize, label.Alignment, label.VerticalAlignment, label.Text) = (BoardLayout.FontSize, TextAlignment.Left,
                VerticalTextAlignment.Top, BoardLayout.Word(i));
        }

        specks = new SceneObject("Specks").AddComponent<Specks>();
        specks.SortingLayer = SortingLayer.PFX;
        specks.Sprite = layout.Glow;
        specks.Stamps = [.. layout.Specks.Select((s, i) =>
        {
            var at = BoardLayout.World(s, BoardLayout.Speck, BoardLayout.Speck);
            return new Stamp(new(at.X, at.Y), new((float)BoardLayout.Speck / cell), 0, layout.Tints[i]);
        })];
    }

    /// <summary>Moves all pieces down a little, scales up every fifth, and lets the specks fly and shrink. Step 0 resets them.</summary>
    public static void Move(BoardLayout layout, int step)
    {
        for (int i = 0; i < pieces.Count; i++)
        {
            var home = BoardLayout.World(layout.Cells[i / 2], BoardLayout.Cell, BoardLayout.Cell);
            pieces[i].LocalPosition = home with { Y = home.Y - step * 0.07f % 1 };
            float size = i / 2 % 5 == 0 ? 1 + MathF.Abs(MathF.Sin(step * 0.2f)) * 0.15f : 1;
            pieces[i].LocalScale = new(size, size, 1);
        }
        float still = (float)BoardLayout.Speck / BoardLayout.Cell, shrunk = still * (1 - step % 30 / 40f);
        for (int i = 0; i < specks.Stamps.Length; i++)
        {
            var home = BoardLayout.World(layout.Specks[i], BoardLayout.Speck, BoardLayout.Speck);
            specks.Stamps[i] = specks.Stamps[i] with { Position = new(home.X + step * 0.05f % 1, home.Y), Size = new(shrunk) };
        }
    }

    static Transform Put(SceneObject parent, Sprite sprite, SkiaSharp.SKPoint corner, int width, int height, int order)
    {
        var thing = new SceneObject("Thing", parent);
        thing.Transform.LocalPosition = BoardLayout.World(corner, width, height);
        var shown = thing.AddComponent<SpriteRenderer>();
        (shown.Sprite, shown.SortingOrder) = (sprite, order);
        return thing.Transform;
    }
}
