using Veyra.Match3;
using static Veyra.Match3.LevelServices;

namespace Veyra.UI;

/// <summary>Centres the columns in the space beside the board, in any window. Measurements are in screen units.</summary>
public sealed class LevelColumns : Component
{
    /// <summary>The board's frame, in units where a cell measures 108, and the margin beside a column.</summary>
    const float FrameWidth = 24, ColumnMargin = 24;

    const float ColumnWidth = 264;

    /// <summary>Smaller boards count as this many cells wide, so that the columns stand where the backgrounds are calm.</summary>
    const int FewestCells = 9;

    [Authored] RectTransform leftColumn = null!, rightColumn = null!;

    /// <summary>These keep their size when their column shrinks.</summary>
    [Authored] RectTransform buttons = null!;

    protected override void OnEnable() => Screen.Resized += PlaceColumns;

    protected override void OnDisable() => Screen.Resized -= PlaceColumns;

    public void PlaceColumns()
    {
        if (LevelFlow.BoardController is not { } boardController || Camera.Main is not { } camera) return;
        // The canvas may not have its new size yet when the window is resized.
        var canvas = Object.GetComponentInParent<Canvas>()!;
        float width = Screen.Width / canvas.ScaleFactor, cell = Screen.Height / canvas.ScaleFactor / (2 * camera.OrthographicSize);
        int columns = Math.Max(FewestCells, CountColumns(boardController.BoardState));
        float room = (width - columns * cell) / 2 - FrameWidth * cell / Sprite.UsualPixelsPerUnit;
        float scale = Math.Min(1, (room - ColumnMargin) / ColumnWidth);
        Place(leftColumn, -1);
        Place(rightColumn, 1);
        buttons.LocalScale = new(1 / scale);

        void Place(RectTransform column, int side)
        {
            column.AnchoredPosition = new(side * (width - room) / 2, column.AnchoredPosition.Y);
            column.LocalScale = new(scale);
        }
    }

    /// <summary>Those of the widest section, so that the side columns stay where they are when the board moves on.</summary>
    static int CountColumns(BoardState board)
    {
        var filled = board.AllCells.Select(cell => cell.Position.X).ToHashSet();
        return board.LevelSections.Append(board.ActiveSection).Max(section =>
        {
            int[] inPlay = [.. Enumerable.Range(section.Position.X + 1, BoardState.SectionSize.X - 2).Where(filled.Contains)];
            return inPlay.Length == 0 ? 0 : inPlay[^1] - inPlay[0] + 1;
        });
    }
}
