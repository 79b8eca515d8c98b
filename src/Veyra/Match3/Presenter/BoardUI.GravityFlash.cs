namespace Veyra.Match3;

// A wave of light runs over the board as its tiles fall.
partial class BoardUI
{
    const float SecondsBetweenRows = 0.1f;

    public void SetFlashGravityOccasionally() => flashGravityOccasionally = true;

    public void FlashGravity() => FlashGravityAsync().Forget();

    async Task FlashGravityAsync()
    {
        Standard_CellViewArchetype? standardView = null;
        foreach (var view in activeCellViews.Values)
        {
            if (view.ViewData is not StandardCell_CellViewData) continue;
            standardView = view.ViewArchetype as Standard_CellViewArchetype;
            break;
        }
        if (standardView is null) return;
        foreach (var row in FindFallRows())
        {
            foreach (var (cell, view) in row) standardView.FlashGravity(cell, view);
            await Wait.Seconds(SecondsBetweenRows);
            if (IsContainerGone || !BoardContainer.Object.ActiveInHierarchy) return;
        }
    }

    /// <summary>The cells that spawners feed, then those to which tiles fall from there, and so on. The last row is empty.</summary>
    List<List<(Cell Cell, StandardCell_CellViewData View)>> FindFallRows()
    {
        var seen = new HashSet<Cell>();
        var rows = new List<List<(Cell, StandardCell_CellViewData)>> { new() };
        foreach (var spawner in BoardState.Spawners)
            foreach (var position in BoardState.AllPositions)
                if (spawner.EntryRegions.ContainsPoint(position) && FeedsOn(position)) Join(rows[0], position);

        var next = new Int2[3];
        while (rows[^1].Count > 0)
        {
            var row = new List<(Cell, StandardCell_CellViewData)>();
            foreach (var (cell, _) in rows[^1])
            {
                DirectionUtils.GetFallPositions(cell.Position.XY, cell.Gravity, next);
                foreach (var position in next) Join(row, position);
            }
            rows.Add(row);
        }
        return rows;

        void Join(List<(Cell, StandardCell_CellViewData)> row, Int2 position)
        {
            if (StandardCellAt(position) is { } cell && GetCellViewData(cell) is StandardCell_CellViewData view && seen.Add(cell)) row.Add((cell, view));
        }
    }

    /// <summary>Whether tiles can fall on from there.</summary>
    bool FeedsOn(Int2 position) => StandardCellAt(position) is { } cell
        && BoardState.Positioning.GetCellAtPosition(DirectionUtils.AddDirection(position, cell.Gravity), true, true) is not null;

    Cell? StandardCellAt(Int2 position) => BoardState.Positioning.IsInsideBoard(position)
        && BoardState.Cells[position.X, position.Y, 0] is { } cell && cell.CellArchetype.GetType() == typeof(Standard_CellArchetype) ? cell : null;
}
