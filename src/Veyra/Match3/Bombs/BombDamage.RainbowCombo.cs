using Veyra.Events;

namespace Veyra.Match3;

partial class BombDamage
{
    /// <summary>Turns every gem of the most common colour into a bomb, and then sets all of these off.</summary>
    /// <param name="_placeType">The bomb to make. For a rocket, chance chooses the direction of each.</param>
    public static async Task DamageRainbowComboTiles(BombType _placeType, Bomb_Tile _rootBomb, Bomb_Tile _swappedBomb, BombTileFactorySet _bombFactories,
        BoardState _boardState)
    {
        bool hinted = BombEvents.InvokedByHint(_boardState);
        var timings = _boardState.Animation.BoardView.AnimationSettings;
        BeginRainbow(_boardState);
        List<RainbowBombDamagePosition> gems = [];
        List<Tile> newBombs = [];
        try
        {
            BombEvents.FireEventWhenMainThread(_rootBomb, new RainbowBombFiredEvent { EventInvokedByHint = hinted }, _boardState);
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
                BombEvents.FireEventWhenMainThread(_rootBomb, new RainbowCreateBombEvent(), _boardState);
                _boardState.Spawning.SpawnTile(bomb);
                _rootBomb.RunAnimation(new(AnimationType.RainbowCreateBomb, _rootBomb, null, position), null, _boardState);
                if (spreadableCell is not null) SpawnSpreadable(spreadableCell, position, _boardState);
                BombEvents.FireEventWhenMainThread(_rootBomb, new RainbowBombTargetEvent { EventInvokedByHint = hinted }, _boardState);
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
            .Where(tile => !tile.Frozen && tile is StandardColour_Tile gem && gem.Colour == colour && boardState.Positioning.IsInPlay(tile.Position))
            .InRandomOrder(boardState);
        return gems.ConvertAll(gem => RainbowBombDamagePosition.Take(gem, null));
    }

    static TileFactory ChooseFactory(BombType type, BombTileFactorySet factories, BoardState boardState)
    {
        var factory = type switch
        {
            BombType.Homing => factories.HomingBombFactory,
            BombType.Large => factories.LargeBombFactory,
            BombType.HorizontalRow or BombType.VerticalRow => boardState.Random.Truth() ? factories.HorizontalRowBombFactory : factories.VerticalRowBombFactory,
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
}
