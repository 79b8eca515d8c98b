using Veyra.Events;
using static Veyra.Match3.BombEvents;

namespace Veyra.Match3;

partial class BombDamage
{
    /// <summary>Clears the colour of the gem with which a rainbow bomb was swapped, or else the most common one.</summary>
    public static async Task DamageColourTiles(Bomb_Tile _bombTile, Tile? _other, BoardState _boardState)
    {
        if (_boardState.RainbowBombActive)
        {
            LogRainbowBusy();
            if (_bombTile.BombType == BombType.Rainbow)
                await _bombTile.RunAnimationAsync(new(AnimationType.RainbowBombExplode, _bombTile), null, _boardState);
            _bombTile.DestroyTile(_boardState);
            _bombTile.Remove();
            return;
        }
        BeginRainbow(_boardState);
        var blast = new ColourBlast(_bombTile, _other, _boardState);
        try { await blast.Run(); }
        finally
        {
            blast.ReleaseAll();
            _bombTile.DestroyTile(_boardState);
            EndRainbow(_boardState);
        }
    }

    internal static void LogRainbowBusy() => EngineLog.Error("Rainbow bomb already active, not applying damage");

    /// <summary>While a rainbow bomb is at work, nothing falls in.</summary>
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

    /// <summary>Turns every gem of the most common colour into a bomb, and then sets all of these off.</summary>
    /// <param name="_placeType">The bomb to make. For a rocket, chance chooses the direction of each.</param>
    public static async Task DamageRainbowComboTiles(BombType _placeType, Bomb_Tile _rootBomb, Bomb_Tile _swappedBomb,
        BombTileFactorySet _bombFactories, BoardState _boardState)
    {
        bool hinted = InvokedByHint(_boardState);
        var timings = _boardState.Animation.BoardView.AnimationSettings;
        BeginRainbow(_boardState);
        List<RainbowBombDamagePosition> gems = [];
        List<Tile> newBombs = [];
        try
        {
            FireEventWhenMainThread(_rootBomb, new RainbowBombFiredEvent { EventInvokedByHint = hinted }, _boardState);
            _rootBomb.Frozen = _rootBomb.Invincible = true;
            _rootBomb.RunAnimation(new(AnimationType.RainbowCreateBombCharging, _rootBomb), null, _boardState);
            (_rootBomb.BombType == BombType.Rainbow ? _rootBomb : _swappedBomb).Frozen = true;
            var spreadableCell = FindSpreadable(_rootBomb.Position, _boardState) ?? FindSpreadable(_swappedBomb.Position, _boardState);
            if (spreadableCell is not null)
            {
                SpawnSpreadable(spreadableCell, _rootBomb.Position, _boardState);
                SpawnSpreadable(spreadableCell, _swappedBomb.Position, _boardState);
            }

            gems = HoldPopularGems(_boardState);
            foreach (var gem in gems)
            {
                var position = gem.Position;
                var bomb = ChooseFactory(_placeType, _bombFactories, _boardState).CreateTile(position, _boardState, default);
                bomb.Frozen = true;
                gem.Release(_boardState);
                gem.Tile.Remove();
                _boardState.Tiles[position] = null;
                newBombs.Add(bomb);
                if (hinted)
                {
                    _boardState.Tiles[position] = bomb;
                    continue;
                }
                FireEventWhenMainThread(_rootBomb, new RainbowCreateBombEvent(), _boardState);
                _boardState.Spawning.SpawnTile(bomb);
                _rootBomb.RunAnimation(new(AnimationType.RainbowCreateBomb, _rootBomb, null, position), null, _boardState);
                if (spreadableCell is not null) SpawnSpreadable(spreadableCell, position, _boardState);
                FireEventWhenMainThread(_rootBomb, new RainbowBombTargetEvent { EventInvokedByHint = hinted }, _boardState);
                await _boardState.Animation.WaitDelay(timings.RainbowComboReplaceTime);
            }
            await _boardState.Animation.WaitDelay(timings.RainbowTransitionTime);

            _rootBomb.RunAnimation(new(AnimationType.RainbowBombExplode, _rootBomb), null, _boardState);
            UseUp(_rootBomb, _swappedBomb, _boardState);
            DamageSurroundingTiles(_rootBomb.Position, _boardState);
            DamageSurroundingTiles(_swappedBomb.Position, _boardState);
            foreach (var bomb in newBombs)
            {
                if (bomb.Removed) continue;
                bomb.Frozen = false;
                bomb.Damage(1, _boardState);
                await _boardState.Animation.WaitDelay(timings.RainbowComboFireTime);
            }
        }
        catch
        {
            foreach (var gem in gems.Skip(newBombs.Count)) gem.Release(_boardState);
            // Those that have gone off stay frozen while they do.
            foreach (var bomb in newBombs)
                if (bomb is not Bomb_Tile { Exploded: true }) bomb.Frozen = false;
            UseUp(_rootBomb, _swappedBomb, _boardState);
            throw;
        }
        finally
        {
            EndRainbow(_boardState);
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

    /// <summary>A tile that a rainbow bomb holds until it acts on it.</summary>
    /// <param name="Position">Where the tile stood when it was chosen.</param>
    /// <param name="CellWasInvincible">What the lock over it gets back.</param>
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
            // Whoever has taken it off the board meanwhile has the last word.
            if (Tile.State == TileState.Exploding) Tile.State = TileState.AtRest;
            if (boardState.Positioning.AnyCellHasTag(Position, CellTag.Lock, out var cell)) cell!.Invincible = CellWasInvincible;
        }
    }

    /// <summary>
    /// One rainbow bomb that clears a colour: it points at all gems of it, one after the other, and then hits them at once.
    /// </summary>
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

        /// <summary>Lets go of what an error has left held.</summary>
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

        // Whatever the view shows for them ends for all at once, when the bomb explodes.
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
