using Veyra.Events;
using static Veyra.Match3.BombEvents;

namespace Veyra.Match3;

/// <summary>What happens when two bombs are swapped with each other. The one that was moved is the root of the combination.</summary>
public static class BombCombos
{
    /// <summary>Carries out a combination. Both bombs have been marked as exploded.</summary>
    public static async Task ApplyBombCombo(Bomb_Tile _rootBomb, Bomb_Tile _swappedBomb, BombTileFactorySet _bombFactories,
        BoardState _boardState)
    {
        bool hasRainbow = _rootBomb.BombType == BombType.Rainbow || _swappedBomb.BombType == BombType.Rainbow;
        if (hasRainbow && _boardState.RainbowBombActive)
        {
            BombDamage.LogRainbowBusy();
            _rootBomb.DestroyTile(_boardState);
            _swappedBomb.DestroyTile(_boardState);
            return;
        }
        if (hasRainbow) _boardState.RainbowBombActive = true;
        try
        {
            _swappedBomb.DestroyTile(_boardState);
            FireEventWhenMainThread(
                _rootBomb, new BombCombinedEvent { BombA = _rootBomb.BombType, BombB = _swappedBomb.BombType }, _boardState);
            await PlayBombCombinedAnimation(_rootBomb, _swappedBomb, _boardState);
            await Apply(GetComboType(_rootBomb, _swappedBomb), _rootBomb, _swappedBomb, _bombFactories, _boardState);
        }
        catch
        {
            if (hasRainbow) _boardState.RainbowBombActive = false;
            _rootBomb.DestroyTile(_boardState);
            throw;
        }
    }

    public static ComboType GetComboType(Bomb_Tile _rootBomb, Bomb_Tile _swappedBomb)
    {
        var (first, second) = (_rootBomb.BombType, _swappedBomb.BombType);
        return TypeOf(first, second) ?? TypeOf(second, first)
            ?? throw new InvalidOperationException($"Unknown bomb combo: {first} - {second}");
    }

    /// <summary>The two bombs become one.</summary>
    public static async Task PlayBombCombinedAnimation(Bomb_Tile _rootBomb, Bomb_Tile _swappedBomb, BoardState _boardState)
    {
        _rootBomb.Invincible = true;
        try { await _rootBomb.RunAnimationAsync(new(AnimationType.BoosterCombine, _rootBomb, _swappedBomb), null, _boardState); }
        finally { _rootBomb.Invincible = false; }
    }

    static ComboType? TypeOf(BombType first, BombType second) => (first, second) switch
    {
        (BombType.Homing, BombType.Homing) => ComboType.DoubleHoming,
        (BombType.Homing, BombType.HorizontalRow) => ComboType.HomingHorizontal,
        (BombType.Homing, BombType.VerticalRow) => ComboType.HomingVertical,
        (BombType.HorizontalRow or BombType.VerticalRow, BombType.HorizontalRow or BombType.VerticalRow) => ComboType.DoubleRocket,
        (BombType.Large, BombType.Large) => ComboType.DoubleLarge,
        (BombType.Large, BombType.Homing) => ComboType.LargeHoming,
        (BombType.Large, BombType.HorizontalRow or BombType.VerticalRow) => ComboType.LargeRocket,
        (BombType.Rainbow, BombType.Homing) => ComboType.RainbowHoming,
        (BombType.Rainbow, BombType.HorizontalRow or BombType.VerticalRow) => ComboType.RainbowRocket,
        (BombType.Rainbow, BombType.Large) => ComboType.RainbowLarge,
        (BombType.Rainbow, BombType.Rainbow) => ComboType.DoubleRainbow,
        _ => null,
    };

    static Task Apply(ComboType type, Bomb_Tile root, Bomb_Tile swapped, BombTileFactorySet factories, BoardState board) => type switch
    {
        ComboType.DoubleHoming => ApplyHomingToHomingCombo(root, swapped, board),
        ComboType.HomingHorizontal => ApplyHomingToRocketCombo(root, swapped, false, board),
        ComboType.HomingVertical => ApplyHomingToRocketCombo(root, swapped, true, board),
        ComboType.DoubleRocket => ApplyDoubleRocketCombo(root, swapped, board),
        ComboType.DoubleLarge => ApplyLargeToLargeCombo(root, swapped, board),
        ComboType.LargeHoming => ApplyLargeToHomingCombo(root, swapped, board),
        ComboType.LargeRocket => ApplyLargeToRocketCombo(root, swapped, board),
        ComboType.RainbowHoming => BombDamage.DamageRainbowComboTiles(BombType.Homing, root, swapped, factories, board),
        ComboType.RainbowRocket => BombDamage.DamageRainbowComboTiles(BombType.HorizontalRow, root, swapped, factories, board),
        ComboType.RainbowLarge => BombDamage.DamageRainbowComboTiles(BombType.Large, root, swapped, factories, board),
        ComboType.DoubleRainbow => ApplyDoubleRainbowCombo(root, swapped, board),
        _ => throw new ArgumentOutOfRangeException(nameof(type), type, null),
    };

    /// <summary>A row and a column, whatever the directions of the two rockets.</summary>
    public static async Task ApplyDoubleRocketCombo(Bomb_Tile _rootBomb, Bomb_Tile _swappedBomb, BoardState _boardState)
    {
        FireEventWhenMainThread(_rootBomb, new QuadRocketFiredEvent { EventInvokedByHint = InvokedByHint(_boardState) }, _boardState);
        _rootBomb.Frozen = true;
        await BombDamage.ShowAsync(AnimationType.QuadRocket, _rootBomb, _boardState);
        BombDamage.UseUpAfter(BombDamage.DamageBothRowTiles(_rootBomb.Position, _boardState), _rootBomb, _boardState).Forget();
    }

    /// <summary>A larger blast than either would make.</summary>
    public static Task ApplyLargeToLargeCombo(Bomb_Tile _rootBomb, Bomb_Tile _swappedBomb, BoardState _boardState)
    {
        FireEventWhenMainThread(_rootBomb, new BombComboExplodeEvent(), _boardState);
        BombDamage.UseUpAfter(BombDamage.DamageRadiusTiles(_rootBomb.Position, 3, _boardState, null), _rootBomb, _boardState).Forget();
        _rootBomb.RunAnimation(new(AnimationType.BombComboExplode, _rootBomb, null, _rootBomb.Position), null, _boardState);
        FireEventWhenMainThread(_rootBomb, new HugeBombFiredEvent { EventInvokedByHint = InvokedByHint(_boardState) }, _boardState);
        return Task.CompletedTask;
    }

    /// <summary>Three rows and three columns.</summary>
    public static Task ApplyLargeToRocketCombo(Bomb_Tile _rootBomb, Bomb_Tile _swappedBomb, BoardState _boardState)
    {
        FireEventWhenMainThread(_rootBomb, new TripleRocketFiredEvent { EventInvokedByHint = InvokedByHint(_boardState) }, _boardState);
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
        var fired = new DoubleRainbowBombFiredEvent { EventInvokedByHint = InvokedByHint(_boardState) };
        FireEventWhenMainThread(_rootBomb, fired, _boardState);
        await BombDamage.ShowAsync(AnimationType.RainbowDoubleBombExplode, _rootBomb, _boardState);
        _rootBomb.DestroyTile(_boardState);
        BombDamage.DamageRadiusTiles(
            _rootBomb.Position, Math.Max(_boardState.Cells.Width, _boardState.Cells.Height), _boardState, null).Forget();
        _boardState.RainbowBombActive = false;
    }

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
        BombDamage.DamageHoming(_rootBomb, _boardState, false, 0,
            (board, landing, _) => FireRocket(_rootBomb, landing, _vertical, board).Forget(),
            _vertical ? VerticalRowDamageProfile : HorizontalRowDamageProfile).Forget();
    }

    /// <summary>A homing bomb carries a large one.</summary>
    public static async Task ApplyLargeToHomingCombo(Bomb_Tile _rootBomb, Bomb_Tile _swappedBomb, BoardState _boardState)
    {
        const int Radius = 2;
        await TakeOff(_rootBomb, _boardState);
        BombDamage.DamageHoming(_rootBomb, _boardState, false, 0, Land,
            (bomb, target) => RadiusBombDamageProfile(bomb, target, Radius)).Forget();

        void Land(BoardState board, Int2 landing, Cell? spreadableCell)
        {
            FireEventWhenMainThread(_rootBomb, new LargeBombFiredEvent { EventInvokedByHint = InvokedByHint(board) }, board);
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
            FireEventWhenMainThread(rootBomb, new RocketFiredEvent { EventInvokedByHint = InvokedByHint(boardState) }, boardState);
            var type = vertical ? AnimationType.VerticalRocket : AnimationType.HorizontalRocket;
            await Show(type, rootBomb, landing, boardState);
        }
        finally { boardState.PopActiveAnimation(); }
        if (vertical) await BombDamage.DamageVerticalRowTiles(landing, boardState, null);
        else await BombDamage.DamageHorizontalRowTiles(landing, boardState, null);
    }

    // Whether what lands on one square would hit another.

    public static bool RadiusBombDamageProfile(Int2 _bombPosition, Int2 _position, int _radius) =>
        BombDamage.DistanceBetween(_bombPosition, _position) <= _radius;

    public static bool HorizontalRowDamageProfile(Int2 _bombPosition, Int2 _position) => _bombPosition.Y == _position.Y;

    public static bool VerticalRowDamageProfile(Int2 _bombPosition, Int2 _position) => _bombPosition.X == _position.X;

    /// <summary>What two bombs make together, whichever of them was moved.</summary>
    public enum ComboType
    {
        DoubleHoming = 0,
        HomingHorizontal = 1,
        HomingVertical = 2,
        DoubleRocket = 3,
        DoubleLarge = 4,
        LargeHoming = 5,
        LargeRocket = 6,
        RainbowHoming = 7,
        RainbowRocket = 8,
        RainbowLarge = 9,
        DoubleRainbow = 10,
    }
}
