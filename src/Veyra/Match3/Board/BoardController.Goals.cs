namespace Veyra.Match3;

partial class BoardController
{
    /// <summary>Whether all goals are reached, including disabled ones.</summary>
    public bool AllGoalsComplete
    {
        get
        {
            foreach (var goal in Goals)
                if (!goal.GoalCompete()) return false;
            return true;
        }
    }

    /// <summary>How far all goals together are from completion. The hint search compares boards by it.</summary>
    public int GoalDistance
    {
        get
        {
            int distance = 0;
            foreach (var goal in Goals) distance += goal.GoalDistance(BoardState);
            return distance;
        }
    }

    public int GoalPiecesRemaining
    {
        get
        {
            int remaining = 0;
            foreach (var goal in Goals) remaining += goal.GoalPiecesRemaining;
            return remaining;
        }
    }

    /// <summary>Subscribes the goals to the board's events. Disabled goals receive none.</summary>
    /// <param name="levelStart">Whether they start counting from zero.</param>
    public void BindLevelGoals(bool levelStart)
    {
        if (levelStart)
            foreach (var goal in Goals) goal.OnLevelStart(BoardState);

        OnTick += () =>
        {
            foreach (var goal in Goals)
                if (goal.Enabled) goal.OnBoardTick(BoardState);
        };
        BoardState.Matches.TileMatched += (tile, match) =>
        {
            foreach (var goal in Goals)
                if (goal.Enabled) goal.OnTileMatched(tile, match);
        };
        BoardState.TileDestroyed += tile =>
        {
            foreach (var goal in Goals)
                if (goal.Enabled) goal.OnTileDestroyed(tile);
        };
        BoardState.TileDamaged += tile =>
        {
            foreach (var goal in Goals)
                if (goal.Enabled) goal.OnTileDamaged(tile);
        };
        BoardState.CellDestroyed += cell =>
        {
            foreach (var goal in Goals)
                if (goal.Enabled) goal.OnCellDestroyed(cell);
        };
        BoardState.CellDamaged += cell =>
        {
            foreach (var goal in Goals)
                if (goal.Enabled) goal.OnCellDamaged(cell);
        };
    }
}
