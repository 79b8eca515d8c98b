using System.Numerics;

namespace Engine;

/// <summary>Places children in equal cells, row by row from the upper left.</summary>
public sealed class GridLayoutGroup : LayoutGroup
{
    Vector2 cellSize = new(100), spacing;
    int columns;

    public Vector2 CellSize { get => cellSize; set => Change(ref cellSize, value); }

    public Vector2 Spacing { get => spacing; set => Change(ref spacing, value); }

    /// <summary>Cells per row; 0 for as many as fit.</summary>
    public int Columns { get => columns; set => Change(ref columns, Math.Max(value, 0)); }

    public override LayoutWish GetWish(int axis)
    {
        Gather();
        if (axis == 0)
        {
            int least = columns > 0 ? Math.Min(columns, Placed.Count) : Math.Min(1, Placed.Count);
            // Without a fixed number, a square is as good a guess as any.
            int wanted = columns > 0 ? least : (int)MathF.Ceiling(MathF.Sqrt(Placed.Count));
            return new(Extent(least, 0), Extent(wanted, 0));
        }
        float height = Extent(Rows(ColumnsNow()), 1);
        return new(height, height);
    }

    internal override void Arrange(int axis)
    {
        Gather();
        int across = ColumnsNow();
        int count = axis == 0 ? Math.Min(across, Placed.Count) : Rows(across);
        float start = StartOf(axis, Extent(count, axis) - PaddingAlong(axis));
        for (int i = 0; i < Placed.Count; i++)
        {
            int cell = axis == 0 ? i % across : i / across;
            Placed[i].PlaceByLayout(axis, start + cell * (cellSize[axis] + spacing[axis]), cellSize[axis]);
        }
    }

    int ColumnsNow()
    {
        if (columns > 0) return columns;
        float room = OwnRect.Size.X - PaddingAlong(0) + spacing.X + 0.001f;
        return Math.Max(1, (int)(room / Math.Max(cellSize.X + spacing.X, 0.001f)));
    }

    int Rows(int across) => (Placed.Count + across - 1) / across;

    float Extent(int cells, int axis) => PaddingAlong(axis) + cells * cellSize[axis] + Math.Max(0, cells - 1) * spacing[axis];
}
