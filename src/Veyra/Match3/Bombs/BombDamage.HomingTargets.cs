namespace Veyra.Match3;

partial class BombDamage
{
    /// <summary>Whether some goal still needs the tile.</summary>
    public static bool TileIsRequiredForGoal(Tile _tile, BoardState _boardState) => _boardState.TileRequired(_tile);

    /// <summary>Chooses what to fly to: what the goals need most, else anything in play.</summary>
    /// <param name="_currentTarget">Kept while it is worth hitting.</param>
    /// <param name="_damageProfile">Makes the flight land where it hits most of what the goals need.</param>
    public static HomingTarget GetHomingBombTarget(Bomb_Tile _bombTile, HomingTarget? _currentTarget, DamageProfile? _damageProfile, BoardState _boardState)
    {
        var candidates = FindGoalPositions(_boardState);
        if (_currentTarget is not null)
        {
            if (_currentTarget.TargetTile is { } tile && TileIsRequiredForGoal(tile, _boardState)) return _currentTarget;
            if (candidates.Exists(candidate => candidate.position == _currentTarget.TargetPos)) return _currentTarget;
        }
        var chosen = _damageProfile is null ? FirstFree(candidates, _boardState) : FindBestLanding(candidates, _damageProfile, _boardState);
        if (chosen is null && _currentTarget is not null) return _currentTarget;
        var position = chosen ?? ChooseAnyPosition(_bombTile, _boardState);
        var target = _boardState.Tiles[position];
        return new HomingTarget(position, target is not null && TileIsRequiredForGoal(target, _boardState) ? target : null);
    }

    /// <summary>What the goals need, the most urgent first, and otherwise in an order of chance.</summary>
    static List<GoalDestroyInfo> FindGoalPositions(BoardState boardState)
    {
        var candidates = new List<GoalDestroyInfo>();
        foreach (var goal in boardState.Goals.InRandomOrder(boardState))
            candidates.AddRange(goal.GetGoalPositions(boardState).Where(info => boardState.Positioning.IsInPlay(info.position)).InRandomOrder(boardState));
        return [.. candidates.OrderBy(candidate => candidate.priority)];
    }

    static Int2? FirstFree(List<GoalDestroyInfo> candidates, BoardState boardState)
    {
        foreach (var candidate in candidates)
            if (!boardState.HomingPositionReserved(candidate.position)) return candidate.position;
        return null;
    }

    static Int2? FindBestLanding(List<GoalDestroyInfo> candidates, DamageProfile profile, BoardState boardState)
    {
        Int2? best = null;
        int most = -1;
        foreach (var position in boardState.AllPositions.InRandomOrder(boardState))
        {
            if (!boardState.Positioning.CellCanAcceptTile(position) || boardState.HomingPositionReserved(position)) continue;
            int hits = candidates.Count(candidate => profile(position, candidate.position));
            if (hits <= most) continue;
            most = hits;
            best = position;
        }
        return best;
    }

    static Int2 ChooseAnyPosition(Bomb_Tile bomb, BoardState boardState)
    {
        foreach (var tile in boardState.AllTiles.Where(tile => boardState.Positioning.IsInPlay(tile.Position)).InRandomOrder(boardState))
            if (tile != bomb) return tile.Position;
        foreach (var cell in boardState.AllCells.Where(cell => boardState.Positioning.IsInPlay(cell.Position.XY)).InRandomOrder(boardState))
            if (cell.Position.XY != bomb.Position) return cell.Position.XY;
        throw new InvalidOperationException($"The homing bomb at {bomb.Position} finds nothing to fly to.");
    }
}
