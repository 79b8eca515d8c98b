using Veyra.Events;
using static Veyra.Match3.BombEvents;

namespace Veyra.Match3;

partial class BombDamage
{
    /// <summary>Blasts the bomb's square and its neighbours, flies to a target of the board's choice and acts there.</summary>
    /// <param name="_spawnNewFlyout">Asks the view for one more flying bomb, for all flights of a bomb but the first.</param>
    /// <param name="_damageProfile">What it would hit where it lands, if it carries something.</param>
    public static async Task DamageHoming(Bomb_Tile _bombTile, BoardState _boardState, bool _spawnNewFlyout, int _flyoutIndex,
        OnHomingBombDamage _damagePosition, DamageProfile? _damageProfile)
    {
        _bombTile.HomingDamageProfile = _damageProfile;
        _bombTile.DestroyTile(_boardState);
        var spreadableCell = FindSpreadable(_bombTile.Position, _boardState);
        var hit = DamageCross(_bombTile, spreadableCell, _boardState);

        var target = GetHomingBombTarget(_bombTile, null, _damageProfile, _boardState);
        var targets = _bombTile.HomingTargets ??= [];
        while (targets.Count <= _flyoutIndex) targets.Add(null);
        targets[_flyoutIndex] = target;
        ReportGroup(hit, _boardState);
        _boardState.MarkedHomingPositions.Add(target);
        var type = _spawnNewFlyout ? AnimationType.HomingBombNewFlyout : AnimationType.HomingBomb;
        var request = new TileAnimationEvent(type, _bombTile, _flyoutIndex, target.TargetTile, target.TargetPos, 0);
        var flight = _boardState.Animation.BoardView.RunAnimation(request);
        await _boardState.MakeWhenEnded(flight, new HomingLanding(_bombTile, _flyoutIndex, _damagePosition, spreadableCell));
    }

    /// <summary>Chooses the target of a flight anew, because the old one may be gone or no longer needed.</summary>
    /// <returns>The target, or null when the bomb has no such flight.</returns>
    public static HomingTarget? UpdateHomingBombTarget(Bomb_Tile _bombTile, int _homingBombIndex, BoardState _boardState)
    {
        if (_bombTile.HomingTargets is not { } targets || (uint)_homingBombIndex >= (uint)targets.Count) return null;
        var current = targets[_homingBombIndex];
        var target = GetHomingBombTarget(_bombTile, current, _bombTile.HomingDamageProfile, _boardState);
        if (target == current) return current;
        targets[_homingBombIndex] = target;
        // A flight that has landed holds no reservation any more, and gets none.
        if (current is not null && _boardState.ReleaseHomingTarget(current)) _boardState.MarkedHomingPositions.Add(target);
        return target;
    }

    static List<Tile> DamageCross(Bomb_Tile bomb, Cell? spreadableCell, BoardState boardState)
    {
        var hit = new List<Tile> { bomb };
        boardState.Damage(bomb.Position, 1);
        foreach (var step in DirectionUtils.DirectionVectors)
        {
            var position = bomb.Position + step;
            if (!boardState.Positioning.IsInsideBoard(position)) continue;
            if (boardState.Tiles[position] is { } tile) hit.Add(tile);
            boardState.Damage(position, 1);
            if (spreadableCell is not null) SpawnSpreadable(spreadableCell, position, boardState);
        }
        return hit;
    }

    /// <summary>Whether some goal still needs the tile.</summary>
    public static bool TileIsRequiredForGoal(Tile _tile, BoardState _boardState) => _boardState.TileRequired(_tile);

    /// <summary>Chooses what to fly to: what the goals need most, else anything in play.</summary>
    /// <param name="_currentTarget">Kept while it is worth hitting.</param>
    /// <param name="_damageProfile">Makes the flight land where it hits most of what the goals need.</param>
    public static HomingTarget GetHomingBombTarget(Bomb_Tile _bombTile, HomingTarget? _currentTarget, DamageProfile? _damageProfile,
        BoardState _boardState)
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
            candidates.AddRange(goal.GetGoalPositions(boardState)
                .Where(info => boardState.Positioning.IsInPlay(info.position))
                .InRandomOrder(boardState));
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

    /// <summary>The end of a homing bomb's flight.</summary>
    /// <param name="flight">Its index among the flights of the bomb.</param>
    /// <param name="spreadableCell">The cell that it brings along.</param>
    sealed class HomingLanding(Bomb_Tile bomb, int flight, OnHomingBombDamage damagePosition, Cell? spreadableCell) : PendingChange
    {
        public override void Make(BoardState _boardState)
        {
            // The view may have asked for another target on the way.
            var target = bomb.HomingTargets![flight]!;
            try
            {
                var landing = target.TargetTile?.Position ?? target.TargetPos;
                damagePosition(_boardState, landing, spreadableCell);
                if (spreadableCell is not null) SpawnSpreadable(spreadableCell, landing, _boardState);
            }
            finally { _boardState.ReleaseHomingTarget(target); }
            FireEventWhenMainThread(bomb, new HomingBombLandedEvent { EventInvokedByHint = InvokedByHint(_boardState) }, _boardState);
        }

        public override PendingChange CopyFor(BoardCopy _copy) =>
            new HomingLanding(_copy.OfDeparted(bomb), flight, damagePosition, _copy.Of(spreadableCell) ?? spreadableCell);
    }

    /// <summary>What a homing bomb does where it lands.</summary>
    /// <param name="_spreadableCell">The cell that the flight brings along.</param>
    public delegate void OnHomingBombDamage(BoardState _boardState, Int2 _position, Cell? _spreadableCell);
}

/// <summary>A target that something in flight has reserved: a square, and the tile it follows if there is one.</summary>
/// <remarks>Compared by value; the tile by identity.</remarks>
public sealed class HomingTarget(Int2 _targetPos, Tile? _targetTile) : IEquatable<HomingTarget>
{
    public readonly Int2 TargetPos = _targetPos;
    public readonly Tile? TargetTile = _targetTile;

    public static bool operator ==(HomingTarget? _a, HomingTarget? _b) => _a is null ? _b is null : _a.Equals(_b);

    public static bool operator !=(HomingTarget? _a, HomingTarget? _b) => !(_a == _b);

    public bool Equals(HomingTarget? _other) =>
        _other is not null && TargetPos == _other.TargetPos && ReferenceEquals(TargetTile, _other.TargetTile);

    public override bool Equals(object? _other) => Equals(_other as HomingTarget);

    public override int GetHashCode() => TargetTile is null ? 0 : 31 * TargetPos.GetHashCode() + TargetTile.GetHashCode();

    public override string ToString() => $"{GetType().FullName}, ({TargetPos}, target tile: {TargetTile?.ToString() ?? "NULL"})";
}
