using Veyra.Events;

namespace Veyra.Match3;

partial class BombCombos
{
    /// <summary>A row and a column, whatever the directions of the two rockets.</summary>
    public static async Task ApplyDoubleRocketCombo(Bomb_Tile _rootBomb, Bomb_Tile _swappedBomb, BoardState _boardState)
    {
        BombEvents.FireEventWhenMainThread(_rootBomb, new QuadRocketFiredEvent { EventInvokedByHint = BombEvents.InvokedByHint(_boardState) }, _boardState);
        _rootBomb.Frozen = true;
        await BombDamage.ShowAsync(AnimationType.QuadRocket, _rootBomb, _boardState);
        BombDamage.UseUpAfter(BombDamage.DamageBothRowTiles(_rootBomb.Position, _boardState), _rootBomb, _boardState).Forget();
    }

    /// <summary>A larger blast than either would make.</summary>
    public static Task ApplyLargeToLargeCombo(Bomb_Tile _rootBomb, Bomb_Tile _swappedBomb, BoardState _boardState)
    {
        BombEvents.FireEventWhenMainThread(_rootBomb, new BombComboExplodeEvent(), _boardState);
        BombDamage.UseUpAfter(BombDamage.DamageRadiusTiles(_rootBomb.Position, 3, _boardState, null), _rootBomb, _boardState).Forget();
        _rootBomb.RunAnimation(new(AnimationType.BombComboExplode, _rootBomb, null, _rootBomb.Position), null, _boardState);
        BombEvents.FireEventWhenMainThread(_rootBomb, new HugeBombFiredEvent { EventInvokedByHint = BombEvents.InvokedByHint(_boardState) }, _boardState);
        return Task.CompletedTask;
    }

    /// <summary>Three rows and three columns.</summary>
    public static Task ApplyLargeToRocketCombo(Bomb_Tile _rootBomb, Bomb_Tile _swappedBomb, BoardState _boardState)
    {
        BombEvents.FireEventWhenMainThread(_rootBomb, new TripleRocketFiredEvent { EventInvokedByHint = BombEvents.InvokedByHint(_boardState) }, _boardState);
        _rootBomb.RunAnimation(new(AnimationType.TripleRowQuadRocket, _rootBomb, null, _rootBomb.Position), null, _boardState);
        BombDamage.UseUpAfter(BombDamage.DamageTripleRowTiles(_rootBomb, _boardState), _rootBomb, _boardState).Forget();
        return Task.CompletedTask;
    }

    /// <summary>Everything in play.</summary>
    public static async Task ApplyDoubleRainbowCombo(Bomb_Tile _rootBomb, Bomb_Tile _swappedBomb, BoardState _boardState)
    {
        _rootBomb.Frozen = true;
        _rootBomb.ResetHealth();
        _rootBomb.ResetState();
        _swappedBomb.StopTrackingAnimation();
        BombEvents.FireEventWhenMainThread(_rootBomb, new DoubleRainbowBombFiredEvent { EventInvokedByHint = BombEvents.InvokedByHint(_boardState) }, _boardState);
        await BombDamage.ShowAsync(AnimationType.RainbowDoubleBombExplode, _rootBomb, _boardState);
        _rootBomb.DestroyTile(_boardState);
        BombDamage.DamageRadiusTiles(_rootBomb.Position, Math.Max(_boardState.Cells.Width, _boardState.Cells.Height), _boardState, null).Forget();
        _boardState.RainbowBombActive = false;
    }
}
