using Veyra.Events;

namespace Veyra.Match3;

partial class BombDamage
{
    /// <summary>One rainbow bomb that clears a colour: it points at all gems of it, one after the other, and then hits them at once.</summary>
    sealed class ColourBlast(Bomb_Tile bomb, Tile? other, BoardState boardState)
    {
        readonly IAnimationSettings timings = boardState.Animation.BoardView.AnimationSettings;
        readonly List<RainbowBombDamagePosition> targets = [];

        /// <summary>How many targets are no longer held.</summary>
        int released;

        /// <summary>Special pieces beside targets; each is hit once.</summary>
        readonly HashSet<Tile> hitNeighbours = [];

        public async Task Run()
        {
            BombEvents.FireEventWhenMainThread(bomb, new RainbowBombChargingEvent(), boardState);
            bomb.RunAnimation(new(AnimationType.RainbowBombCharging, bomb), null, boardState);
            var spreadableCell = FindSpreadable(bomb.Position, boardState) ?? (other is null ? null : FindSpreadable(other.Position, boardState));
            ChooseTargets(other is StandardColour_Tile gem ? gem.Colour : boardState.GetPopularBoardColour(0));
            await PointAtTargets();
            await boardState.Animation.WaitDelay(timings.RainbowTransitionTime);
            await bomb.RunAnimationAsync(new(AnimationType.RainbowBombExplode, bomb), null, boardState);

            DamageTileAndAdjacent(bomb.Position);
            if (spreadableCell is not null)
            {
                SpawnSpreadable(spreadableCell, bomb.Position, boardState);
                if (other is not null) SpawnSpreadable(spreadableCell, other.Position, boardState);
            }
            while (released < targets.Count)
            {
                var target = targets[released++];
                target.Release(boardState);
                DamageTileAndAdjacent(target.Position);
                if (spreadableCell is not null) SpawnSpreadable(spreadableCell, target.Position, boardState);
            }
            if (targets.Count > 0) ReportGroup(targets.ConvertAll(target => target.Tile), boardState);
        }

        /// <summary>Lets go of what an error has left held.</summary>
        public void ReleaseAll()
        {
            while (released < targets.Count) targets[released++].Release(boardState);
        }

        void ChooseTargets(TileColour? colour)
        {
            foreach (var tile in boardState.AllTiles.InRandomOrder(boardState))
            {
                if (tile is not StandardColour_Tile gem || gem.Colour != colour || !boardState.Positioning.IsInPlay(tile.Position)) continue;
                if (tile.Removed || tile.State is TileState.Matched or TileState.Destroyed) continue;
                boardState.Positioning.AnyCellHasTag(tile.Position, CellTag.Lock, out var lockCell);
                targets.Add(RainbowBombDamagePosition.Take(tile, lockCell));
            }
        }

        // Whatever the view shows for them ends for all at once, when the bomb explodes.
        async Task PointAtTargets()
        {
            float step = timings.RainbowComboReplaceTime;
            for (int i = 0; i < targets.Count; i++)
            {
                float time = timings.RainbowTransitionTime + step * targets.Count - step * i;
                bomb.RunAnimation(new(AnimationType.RainbowTargetColour, bomb, null, targets[i].Position, time), null, boardState);
                BombEvents.FireEventWhenMainThread(bomb, new RainbowBombTargetEvent { EventInvokedByHint = BombEvents.InvokedByHint(boardState) }, boardState);
                await boardState.Animation.WaitDelay(step);
            }
        }

        void DamageTileAndAdjacent(Int2 centre)
        {
            boardState.Damage(centre, 1);
            foreach (var step in DirectionUtils.DirectionVectors)
            {
                var position = centre + step;
                if (!boardState.Positioning.IsInsideBoard(position)) continue;
                if (boardState.Tiles[position] is { } tile and not StandardColour_Tile and not Bomb_Tile && hitNeighbours.Add(tile)) tile.Damage(1, boardState);
            }
        }
    }
}
