using Veyra.Events;

namespace Veyra.Match3;

partial class BombCombos
{
    /// <summary>Three homing bombs fly out.</summary>
    public static async Task ApplyHomingToHomingCombo(Bomb_Tile _rootBomb, Bomb_Tile _swappedBomb, BoardState _boardState)
    {
        await TakeOff(_rootBomb, _boardState);
        _boardState.Damage(_swappedBomb.Position, 1);
        for (int i = 0; i < 3; i++) BombDamage.DamageHoming(_rootBomb, _boardState, i != 0, i, BombDamage.DamageSmall, null).Forget();
    }

    /// <summary>A homing bomb carries a rocket to where its line hits most of what the goals need.</summary>
    public static async Task ApplyHomingToRocketCombo(Bomb_Tile _rootBomb, Bomb_Tile _swappedBomb, bool _vertical, BoardState _boardState)
    {
        await TakeOff(_rootBomb, _boardState);
        _boardState.Damage(_swappedBomb.Position, 1);
        BombDamage.DamageHoming(_rootBomb, _boardState, false, 0, (board, landing, _) => FireRocket(_rootBomb, landing, _vertical, board).Forget(),
            _vertical ? VerticalRowDamageProfile : HorizontalRowDamageProfile).Forget();
    }

    /// <summary>A homing bomb carries a large one.</summary>
    public static async Task ApplyLargeToHomingCombo(Bomb_Tile _rootBomb, Bomb_Tile _swappedBomb, BoardState _boardState)
    {
        const int Radius = 2;
        await TakeOff(_rootBomb, _boardState);
        BombDamage.DamageHoming(_rootBomb, _boardState, false, 0, Land, (bomb, target) => RadiusBombDamageProfile(bomb, target, Radius)).Forget();

        void Land(BoardState board, Int2 landing, Cell? spreadableCell)
        {
            BombEvents.FireEventWhenMainThread(_rootBomb, new LargeBombFiredEvent { EventInvokedByHint = BombEvents.InvokedByHint(board) }, board);
            BombDamage.DamageRadiusTiles(landing, Radius, board, spreadableCell).Forget();
            Show(AnimationType.BombExplodeParticlesOnly, _rootBomb, landing, board).Forget();
        }
    }

    static Task TakeOff(Bomb_Tile rootBomb, BoardState boardState)
    {
        rootBomb.Invincible = true;
        return BombDamage.ShowAsync(AnimationType.HomingBombInitial, rootBomb, boardState);
    }

    // A copy may have been made during the flight. The bomb that took off is its source's then, and nobody sees it land.
    static Task Show(AnimationType type, Bomb_Tile rootBomb, Int2 landing, BoardState boardState) =>
        boardState.IsCopy ? Task.CompletedTask : rootBomb.RunAnimationAsync(new(type, rootBomb, null, landing), null, boardState);

    static async Task FireRocket(Bomb_Tile rootBomb, Int2 landing, bool vertical, BoardState boardState)
    {
        // The flight has ended and its bomb has left the board, so nothing else holds that from rest until the rocket flies.
        boardState.PushActiveAnimation();
        try
        {
            BombEvents.FireEventWhenMainThread(rootBomb, new RocketFiredEvent { EventInvokedByHint = BombEvents.InvokedByHint(boardState) }, boardState);
            var type = vertical ? AnimationType.VerticalRocket : AnimationType.HorizontalRocket;
            await Show(type, rootBomb, landing, boardState);
        }
        finally { boardState.PopActiveAnimation(); }
        await (vertical ? BombDamage.DamageVerticalRowTiles(landing, boardState, null) : BombDamage.DamageHorizontalRowTiles(landing, boardState, null));
    }
}
