using Veyra.Events;
using static Veyra.Match3.BombEvents;

namespace Veyra.Match3;

partial class BombDamage
{
    /// <summary>Clears the colour that a rainbow bomb was swapped with, otherwise the most common one.</summary>
    public static async Task DamageColourTiles(Bomb_Tile bombTile, Tile? other, BoardState boardState)
    {
        if (boardState.RainbowBombActive)
        {
            LogRainbowBusy();
            if (bombTile.BombType == BombType.Rainbow)
                await bombTile.RunAnimationAsync(new(AnimationType.RainbowBombExplode, bombTile), null, boardState);
            bombTile.DestroyTile(boardState);
            bombTile.Remove();
            return;
        }
        BeginRainbow(boardState);
        var blast = new ColourBlast(bombTile, other, boardState);
        try { await blast.Run(); }
        finally
        {
            blast.ReleaseAll();
            bombTile.DestroyTile(boardState);
            EndRainbow(boardState);
        }
    }

    internal static void LogRainbowBusy() => EngineLog.Error("Rainbow bomb already active, not applying damage");

    /// <summary>While a rainbow bomb is active, spawners create no tiles.</summary>
    static void BeginRainbow(BoardState boardState)
    {
        boardState.Spawning.SpawningEnabled = false;
        boardState.RainbowBombActive = true;
    }

    static void EndRainbow(BoardState boardState)
    {
        boardState.Spawning.SpawningEnabled = true;
        boardState.ForceBoardTickBeforeRest();
        boardState.RainbowBombActive = false;
    }

    /// <summary>Turns every gem of the most common colour into a bomb, then sets them all off.</summary>
    /// <param name="placeType">The bomb to create. Rockets get random directions.</param>
    public static async Task DamageRainbowComboTiles(BombType placeType, Bomb_Tile rootBomb, Bomb_Tile swappedBomb,
        BombTileFactorySet bombFactories, BoardState boardState)
    {
        bool hinted = InvokedByHint(boardState);
        var timings = boardState.Animation.BoardView.AnimationSettings;
        BeginRainbow(boardState);
        List<RainbowBombDamagePosition> gems = [];
        List<Tile> newBombs = [];
        try
        {
            FireEventWhenMainThread(rootBomb, new RainbowBombFiredEvent { EventInvokedByHint = hinted }, boardState);
            rootBomb.Frozen = rootBomb.Invincible = true;
            rootBomb.RunAnimation(new(AnimationType.RainbowCreateBombCharging, rootBomb), null, boardState);
            (rootBomb.BombType == BombType.Rainbow ? rootBomb : swappedBomb).Frozen = true;
            var spreadableCell = FindSpreadable(rootBomb.Position, boardState) ?? FindSpreadable(swappedBomb.Position, boardState);
            if (spreadableCell is not null)
            {
                SpawnSpreadable(spreadableCell, rootBomb.Position, boardState);
                SpawnSpreadable(spreadableCell, swappedBomb.Position, boardState);
            }

            gems = HoldPopularGems(boardState);
            foreach (var gem in gems)
            {
                var position = gem.Position;
                var bomb = ChooseFactory(placeType, bombFactories, boardState).CreateTile(position, boardState, default);
                bomb.Frozen = true;
                gem.Release(boardState);
                gem.Tile.Remove();
                boardState.Tiles[position] = null;
                newBombs.Add(bomb);
                if (hinted)
                {
                    boardState.Tiles[position] = bomb;
                    continue;
                }
                FireEventWhenMainThread(rootBomb, new RainbowCreateBombEvent(), boardState);
                boardState.Spawning.SpawnTile(bomb);
                rootBomb.RunAnimation(new(AnimationType.RainbowCreateBomb, rootBomb, null, position), null, boardState);
                if (spreadableCell is not null) SpawnSpreadable(spreadableCell, position, boardState);
                FireEventWhenMainThread(rootBomb, new RainbowBombTargetEvent { EventInvokedByHint = hinted }, boardState);
                await boardState.Animation.WaitDelay(timings.RainbowComboReplaceTime);
            }
            await boardState.Animation.WaitDelay(timings.RainbowTransitionTime);

            rootBomb.RunAnimation(new(AnimationType.RainbowBombExplode, rootBomb), null, boardState);
            UseUp(rootBomb, swappedBomb, boardState);
            DamageSurroundingTiles(rootBomb.Position, boardState);
            DamageSurroundingTiles(swappedBomb.Position, boardState);
            foreach (var bomb in newBombs)
            {
                if (bomb.Removed) continue;
                bomb.Frozen = false;
                bomb.Damage(1, boardState);
                await boardState.Animation.WaitDelay(timings.RainbowComboFireTime);
            }
        }
        catch
        {
            foreach (var gem in gems.Skip(newBombs.Count)) gem.Release(boardState);
            // Bombs that have gone off stay frozen until they are done.
            foreach (var bomb in newBombs)
                if (bomb is not Bomb_Tile { Exploded: true }) bomb.Frozen = false;
            UseUp(rootBomb, swappedBomb, boardState);
            throw;
        }
        finally
        {
            EndRainbow(boardState);
        }
    }

    static List<RainbowBombDamagePosition> HoldPopularGems(BoardState boardState)
    {
        var colour = boardState.GetPopularBoardColour(0);
        var gems = boardState.AllTiles
            .Where(tile => tile is StandardColour_Tile { Frozen: false, State: not (TileState.Matched or TileState.Destroyed) } gem
                && gem.Colour == colour)
            .Where(tile => boardState.Positioning.IsInPlay(tile.Position))
            .InRandomOrder(boardState);
        return gems.ConvertAll(gem => RainbowBombDamagePosition.Take(gem, null));
    }

    static TileFactory ChooseFactory(BombType type, BombTileFactorySet factories, BoardState boardState)
    {
        var factory = type switch
        {
            BombType.Homing => factories.HomingBombFactory,
            BombType.Large => factories.LargeBombFactory,
            BombType.HorizontalRow or BombType.VerticalRow =>
                boardState.Random.Truth() ? factories.HorizontalRowBombFactory : factories.VerticalRowBombFactory,
            _ => throw new InvalidOperationException($"Invalid bomb type for rainbow combo: {type}"),
        };
        return factory.OrNull() ?? throw new InvalidOperationException("Spawn factory is null for rainbow bomb combo");
    }

    static void UseUp(Bomb_Tile rootBomb, Bomb_Tile swappedBomb, BoardState boardState)
    {
        rootBomb.Invincible = false;
        rootBomb.DestroyTile(boardState);
        swappedBomb.StopTrackingAnimation();
        swappedBomb.DestroyTile(boardState);
    }

    /// <summary>A tile that a rainbow bomb holds until its turn comes.</summary>
    /// <param name="Position">The tile's position when it was chosen.</param>
    /// <param name="CellWasInvincible">What to restore on the lock over it.</param>
    readonly record struct RainbowBombDamagePosition(Tile Tile, Int2 Position, bool CellWasInvincible)
    {
        const TileHold Held = TileHold.Frozen | TileHold.Invincible;

        public static RainbowBombDamagePosition Take(Tile tile, Cell? lockCell)
        {
            var taken = new RainbowBombDamagePosition(tile, tile.Position, lockCell is { Invincible: true });
            tile.State = TileState.Exploding;
            tile.Hold(Held);
            if (lockCell is not null) lockCell.Invincible = true;
            return taken;
        }

        public void Release(BoardState boardState)
        {
            Tile.Release(Held);
            // If something has destroyed it meanwhile, it stays destroyed.
            if (Tile.State == TileState.Exploding) Tile.State = TileState.AtRest;
            if (boardState.Positioning.AnyCellHasTag(Position, CellTag.Lock, out var cell)) cell!.Invincible = CellWasInvincible;
        }
    }

    /// <summary>A rainbow bomb that clears a colour: it targets the gems one by one, then hits them all at once.</summary>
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
            FireEventWhenMainThread(bomb, new RainbowBombChargingEvent(), boardState);
            bomb.RunAnimation(new(AnimationType.RainbowBombCharging, bomb), null, boardState);
            var spreadableCell = FindSpreadable(bomb.Position, boardState)
                ?? (other is null ? null : FindSpreadable(other.Position, boardState));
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

        /// <summary>Releases what an error has left held.</summary>
        public void ReleaseAll()
        {
            while (released < targets.Count) targets[released++].Release(boardState);
        }

        void ChooseTargets(TileColour? colour)
        {
            foreach (var tile in boardState.AllTiles.InRandomOrder(boardState))
            {
                if (tile is not StandardColour_Tile gem || gem.Colour != colour || !boardState.Positioning.IsInPlay(tile.Position))
                    continue;
                if (tile.Removed || tile.State is TileState.Matched or TileState.Destroyed) continue;
                boardState.Positioning.AnyCellHasTag(tile.Position, CellTag.Lock, out var lockCell);
                targets.Add(RainbowBombDamagePosition.Take(tile, lockCell));
            }
        }

        // The effects on all targets end together, when the bomb explodes.
        async Task PointAtTargets()
        {
            float step = timings.RainbowComboReplaceTime;
            for (int i = 0; i < targets.Count; i++)
            {
                float time = timings.RainbowTransitionTime + step * targets.Count - step * i;
                bomb.RunAnimation(new(AnimationType.RainbowTargetColour, bomb, null, targets[i].Position, time), null, boardState);
                FireEventWhenMainThread(bomb, new RainbowBombTargetEvent { EventInvokedByHint = InvokedByHint(boardState) }, boardState);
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
                if (boardState.Tiles[position] is { } tile and not StandardColour_Tile and not Bomb_Tile && hitNeighbours.Add(tile))
                    tile.Damage(1, boardState);
            }
        }
    }
}
