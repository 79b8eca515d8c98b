using Veyra.Events;
using static Veyra.Match3.BombEvents;

namespace Veyra.Match3;

partial class BombDamage
{
    /// <summary>Damages the bomb's square and its neighbours, then chooses a target, flies to it and takes effect there.</summary>
    /// <param name="spawnNewFlyout">Whether to show another flying bomb: true for all flights of a bomb but the first.</param>
    /// <param name="damageProfile">What it would hit on landing, if it carries something.</param>
    public static async Task DamageHoming(Bomb_Tile bombTile, BoardState boardState, bool spawnNewFlyout, int flyoutIndex,
        OnHomingBombDamage damagePosition, DamageProfile? damageProfile)
    {
        bombTile.HomingDamageProfile = damageProfile;
        bombTile.DestroyTile(boardState);
        var spreadableCell = FindSpreadable(bombTile.Position, boardState);
        var hit = DamageCross(bombTile, spreadableCell, boardState);

        var target = GetHomingBombTarget(bombTile, null, damageProfile, boardState);
        var targets = bombTile.HomingTargets ??= [];
        while (targets.Count <= flyoutIndex) targets.Add(null);
        targets[flyoutIndex] = target;
        ReportGroup(hit, boardState);
        boardState.MarkedHomingPositions.Add(target);
        var type = spawnNewFlyout ? AnimationType.HomingBombNewFlyout : AnimationType.HomingBomb;
        var request = new TileAnimationEvent(type, bombTile, flyoutIndex, target.TargetTile, target.TargetPos, 0);
        var flight = boardState.Animation.BoardView.RunAnimation(request);
        await boardState.MakeWhenEnded(flight, new HomingLanding(bombTile, flyoutIndex, damagePosition, spreadableCell));
    }

    /// <summary>Chooses the target of a flight again, as the old one may be gone or no longer needed.</summary>
    /// <returns>The target, or null when the bomb has no such flight.</returns>
    public static HomingTarget? UpdateHomingBombTarget(Bomb_Tile bombTile, int homingBombIndex, BoardState boardState)
    {
        if (bombTile.HomingTargets is not { } targets || (uint)homingBombIndex >= (uint)targets.Count) return null;
        var current = targets[homingBombIndex];
        var target = GetHomingBombTarget(bombTile, current, bombTile.HomingDamageProfile, boardState);
        if (target == current) return current;
        targets[homingBombIndex] = target;
        // A flight that has landed has no reservation left, and doesn't get a new one.
        if (current is not null && boardState.ReleaseHomingTarget(current)) boardState.MarkedHomingPositions.Add(target);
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
    public static bool TileIsRequiredForGoal(Tile tile, BoardState boardState) => boardState.TileRequired(tile);

    /// <summary>Chooses a target: what the goals need most, otherwise anything in play.</summary>
    /// <param name="currentTarget">Kept while it is worth hitting.</param>
    /// <param name="damageProfile">Makes the flight land where it hits most of what the goals need.</param>
    public static HomingTarget GetHomingBombTarget(Bomb_Tile bombTile, HomingTarget? currentTarget, DamageProfile? damageProfile,
        BoardState boardState)
    {
        var candidates = FindGoalPositions(boardState);
        if (currentTarget is not null)
        {
            if (currentTarget.TargetTile is { } tile && TileIsRequiredForGoal(tile, boardState)) return currentTarget;
            if (candidates.Exists(candidate => candidate.position == currentTarget.TargetPos)) return currentTarget;
        }
        var chosen = damageProfile is null ? FirstFree(candidates, boardState) : FindBestLanding(candidates, damageProfile, boardState);
        if (chosen is null && currentTarget is not null) return currentTarget;
        var position = chosen ?? ChooseAnyPosition(bombTile, boardState);
        var target = boardState.Tiles[position];
        return new HomingTarget(position, target is not null && TileIsRequiredForGoal(target, boardState) ? target : null);
    }

    /// <summary>What the goals need, most urgent first, and in random order within each priority.</summary>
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
    /// <param name="flight">Its index among the bomb's flights.</param>
    /// <param name="spreadableCell">The cell that it spreads.</param>
    sealed class HomingLanding(Bomb_Tile bomb, int flight, OnHomingBombDamage damagePosition, Cell? spreadableCell) : PendingChange
    {
        public override void Make(BoardState boardState)
        {
            // The view may have asked for another target on the way.
            var target = bomb.HomingTargets![flight]!;
            try
            {
                var landing = target.TargetTile?.Position ?? target.TargetPos;
                damagePosition(boardState, landing, spreadableCell);
                if (spreadableCell is not null) SpawnSpreadable(spreadableCell, landing, boardState);
            }
            finally { boardState.ReleaseHomingTarget(target); }
            FireEventWhenMainThread(bomb, new HomingBombLandedEvent { EventInvokedByHint = InvokedByHint(boardState) }, boardState);
        }

        public override PendingChange CopyFor(BoardCopy copy) =>
            new HomingLanding(copy.OfDeparted(bomb), flight, damagePosition, copy.Of(spreadableCell) ?? spreadableCell);
    }

    /// <summary>What a homing bomb does when it lands.</summary>
    /// <param name="spreadableCell">The cell that the flight spreads.</param>
    public delegate void OnHomingBombDamage(BoardState boardState, Int2 position, Cell? spreadableCell);
}

/// <summary>A target reserved for something in flight: a square, and the tile to follow, if any.</summary>
/// <remarks>Compared by value, but the tile by reference.</remarks>
public sealed class HomingTarget(Int2 targetPos, Tile? targetTile) : IEquatable<HomingTarget>
{
    public readonly Int2 TargetPos = targetPos;
    public readonly Tile? TargetTile = targetTile;

    public static bool operator ==(HomingTarget? a, HomingTarget? b) => a is null ? b is null : a.Equals(b);

    public static bool operator !=(HomingTarget? a, HomingTarget? b) => !(a == b);

    public bool Equals(HomingTarget? other) =>
        other is not null && TargetPos == other.TargetPos && ReferenceEquals(TargetTile, other.TargetTile);

    public override bool Equals(object? other) => Equals(other as HomingTarget);

    public override int GetHashCode() => TargetTile is null ? 0 : 31 * TargetPos.GetHashCode() + TargetTile.GetHashCode();

    public override string ToString() => $"{GetType().FullName}, ({TargetPos}, target tile: {TargetTile?.ToString() ?? "NULL"})";
}
