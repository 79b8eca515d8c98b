using Veyra.Events;

namespace Veyra.Match3;

partial class BombDamage
{
    /// <summary>Blasts the bomb's square and its neighbours, flies to a target of the board's choice and acts there.</summary>
    /// <param name="_spawnNewFlyout">Asks the view for one more flying bomb, for all flights of a bomb but the first.</param>
    /// <param name="_damageProfile">What it would hit where it lands, if it carries something.</param>
    public static async Task DamageHoming(Bomb_Tile _bombTile, BoardState _boardState, bool _spawnNewFlyout, int _flyoutIndex, OnHomingBombDamage _damagePosition,
        DamageProfile? _damageProfile)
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
        var flight = _boardState.Animation.BoardView.RunAnimation(new TileAnimationEvent(type, _bombTile, _flyoutIndex, target.TargetTile, target.TargetPos, 0));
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
}
