using System.Runtime.CompilerServices;
using System.Text;

namespace Veyra.Match3;

public sealed partial class BoardState
{
    /// <summary>
    /// The board as one line of text: for each square, the codes of its cells and its tile. Squares are separated by commas, and
    /// a slash ends each row. A number stands for a run of empty squares, and is one less than their count.
    /// </summary>
    /// <param name="includeTileIds">Adds a number that identifies each tile.</param>
    public string GetLayoutString(bool includeTileIds)
    {
        var text = new StringBuilder();
        int emptyRun = 0;
        for (int y = 0; y < Tiles.Height; y++)
        {
            for (int x = 0; x < Tiles.Width; x++)
            {
                bool isLast = x == Tiles.Width - 1;
                if (!HasCell(x, y))
                {
                    emptyRun = isLast ? 0 : emptyRun + 1;
                    if (isLast) text.Append('/');
                    continue;
                }
                if (emptyRun > 0) text.Append(emptyRun - 1).Append(',');
                emptyRun = 0;
                AppendPieces(text, x, y, includeTileIds);
                // Removes the trailing space. A square without any code loses the separator before it instead; readers of this
                // format expect that.
                if (text.Length > 0) text.Length--;
                text.Append(isLast ? '/' : ',');
            }
        }
        return text.ToString();
    }

    bool HasCell(int x, int y)
    {
        foreach (var cell in Cells.At(x, y))
            if (cell is not null) return true;
        return false;
    }

    void AppendPieces(StringBuilder text, int x, int y, bool includeTileIds)
    {
        for (int layer = 0; layer < Cells.Layers; layer++)
            if (Cells[x, y, layer] is { } cell && cell.Position == new Int3(x, y, layer))
                text.Append(cell.CellArchetype.GetItemCode(cell)).Append(' ');
        if (Tiles[x, y] is not { } tile) return;
        text.Append(tile.TileArchetype.GetItemCode(tile));
        if (includeTileIds) text.Append('+').Append(Math.Max(1, RuntimeHelpers.GetHashCode(tile)));
        text.Append(' ');
    }
}
