namespace Veyra.Match3;

// Every choice draws from the board's stream. What is drawn for, and in which order, is part of the rules.
partial class Assist_TileArchetype
{
    /// <summary>The most squares that it strikes.</summary>
    const int DestroyTileCount = 3;

    /// <summary>Squares that a goal needs, else any tiles, else any cells. A square may come twice.</summary>
    static List<Int2> ChooseTargets(Assist_Tile tile, BoardState boardState)
    {
        var targets = new List<Int2>(DestroyTileCount);
        AddGoalPositions(targets, boardState);
        if (targets.Count < DestroyTileCount)
            AddRandom(targets, boardState.AllTiles.Select(other => (other.Position, IsTarget: other != tile)), boardState);
        if (targets.Count < DestroyTileCount)
            AddRandom(targets, boardState.AllCells.Select(cell => (cell.Position.XY, IsTarget: cell.Position.XY != tile.Position)), boardState);
        return targets;
    }

    static void AddGoalPositions(List<Int2> targets, BoardState boardState)
    {
        IEnumerable<Goal> goals = boardState.LevelProperties.PrioritiseGoals ? boardState.Goals : boardState.Goals.InRandomOrder(boardState);
        foreach (var goal in goals)
        {
            var positions = goal.GetGoalPositions(boardState).Select(info => info.position).Where(position => boardState.Positioning.IsInPlay(position));
            foreach (var position in positions.InRandomOrder(boardState))
            {
                if (boardState.HomingPositionReserved(position)) continue;
                targets.Add(position);
                if (targets.Count == DestroyTileCount) return;
            }
        }
    }

    static void AddRandom(List<Int2> targets, IEnumerable<(Int2 Position, bool IsTarget)> candidates, BoardState boardState)
    {
        foreach (var (position, isTarget) in candidates.InRandomOrder(boardState))
        {
            if (!isTarget || !boardState.Positioning.IsInPlay(position)) continue;
            targets.Add(position);
            if (targets.Count == DestroyTileCount) return;
        }
    }
}
