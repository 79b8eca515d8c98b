using System.Numerics;
using Veyra.Match3;

namespace Veyra.UI;

// The columns stand in the middle of the room beside the board, whatever the window's shape. Measures are units of the screen.
partial class PNL_Match3
{
    /// <summary>The board's frame, in units where a cell measures 108, and what a column leaves free beside itself.</summary>
    const float FrameWidth = 24, ColumnMargin = 24;

    const float ColumnWidth = 264;

    /// <summary>Beside smaller boards the columns stand as beside this many cells: there the backgrounds keep a calm place for them.</summary>
    const int FewestCells = 9;

    [Authored] RectTransform? leftColumn, rightColumn;

    /// <summary>Keeps its size where its column shrinks.</summary>
    [Authored] RectTransform? backButton;

    protected override void OnEnable() => Screen.Resized += PlaceColumns;

    protected override void OnDisable() => Screen.Resized -= PlaceColumns;

    void PlaceColumns()
    {
        if (boardController is null || Camera.Main is not { } camera || leftColumn is null || rightColumn is null) return;
        // The canvas may not have its new size yet when the window is resized.
        var canvas = Object.GetComponentInParent<Canvas>()!;
        float width = Screen.Width / canvas.ScaleFactor, cell = Screen.Height / canvas.ScaleFactor / (2 * camera.OrthographicSize);
        int columns = Math.Clamp(boardController.BoardState.Tiles.Width, FewestCells, BoardState.SectionSize.X - 2);
        float room = (width - columns * cell) / 2 - FrameWidth * cell / Sprite.UsualPixelsPerUnit;
        float scale = Math.Min(1, (room - ColumnMargin) / ColumnWidth);
        Place(leftColumn, -1);
        Place(rightColumn, 1);
        if (backButton != null) backButton.LocalScale = new(1 / scale);

        void Place(RectTransform column, int side)
        {
            column.AnchoredPosition = new(side * (width - room) / 2, column.AnchoredPosition.Y);
            column.LocalScale = new(scale);
        }
    }
}
