using System.Runtime.CompilerServices;
using System.Text;

namespace Veyra.Match3;

public sealed partial class BoardState
{
    /// <summary>
    /// The board as a line of text: squares from the left with commas between them and a slash after each row, on each square
    /// the codes of its cells and its tile. A number stands for a run of empty squares, and is one less than their count.
    /// </summary>
    /// <param name="includeTileIds">Adds to each tile a number that stays with it.</param>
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
                // The last blank. A square without any code loses the separator before it instead; readers know this form.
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
