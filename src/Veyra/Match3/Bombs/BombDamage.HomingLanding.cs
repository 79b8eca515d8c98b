using Veyra.Events;

namespace Veyra.Match3;

partial class BombDamage
{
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
            BombEvents.FireEventWhenMainThread(bomb, new HomingBombLandedEvent { EventInvokedByHint = BombEvents.InvokedByHint(_boardState) }, _boardState);
        }

        public override PendingChange CopyFor(BoardCopy _copy) => new HomingLanding(_copy.OfDeparted(bomb), flight, damagePosition, _copy.Of(spreadableCell) ?? spreadableCell);
    }
}
