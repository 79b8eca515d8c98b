using Veyra.Events;
using static Veyra.Match3.BombEvents;

namespace Veyra.Match3;

/// <summary>What happens when two bombs are swapped with each other. The one that was moved is the root of the combination.</summary>
public static class BombCombos
{
    /// <summary>Carries out a combination. Both bombs have been marked as exploded.</summary>
    public static async Task ApplyBombCombo(Bomb_Tile rootBomb, Bomb_Tile swappedBomb, BombTileFactorySet bombFactories,
        BoardState boardState)
    {
        bool hasRainbow = rootBomb.BombType == BombType.Rainbow || swappedBomb.BombType == BombType.Rainbow;
        if (hasRainbow && boardState.RainbowBombActive)
        {
            BombDamage.LogRainbowBusy();
            rootBomb.DestroyTile(boardState);
            swappedBomb.DestroyTile(boardState);
            return;
        }
        if (hasRainbow) boardState.RainbowBombActive = true;
        try
        {
            swappedBomb.DestroyTile(boardState);
            FireEventWhenMainThread(
                rootBomb, new BombCombinedEvent { BombA = rootBomb.BombType, BombB = swappedBomb.BombType }, boardState);
            await PlayBombCombinedAnimation(rootBomb, swappedBomb, boardState);
            await Apply(GetComboType(rootBomb, swappedBomb), rootBomb, swappedBomb, bombFactories, boardState);
        }
        catch
        {
            if (hasRainbow) boardState.RainbowBombActive = false;
            rootBomb.DestroyTile(boardState);
            throw;
        }
    }

    public static ComboType GetComboType(Bomb_Tile rootBomb, Bomb_Tile swappedBomb)
    {
        var (first, second) = (rootBomb.BombType, swappedBomb.BombType);
        return TypeOf(first, second) ?? TypeOf(second, first)
            ?? throw new InvalidOperationException($"Unknown bomb combo: {first} - {second}");
    }

    /// <summary>Shows the two bombs merging.</summary>
    public static async Task PlayBombCombinedAnimation(Bomb_Tile rootBomb, Bomb_Tile swappedBomb, BoardState boardState)
    {
        rootBomb.Invincible = true;
        try { await rootBomb.RunAnimationAsync(new(AnimationType.BoosterCombine, rootBomb, swappedBomb), null, boardState); }
        finally { rootBomb.Invincible = false; }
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

    /// <summary>Hits a row and a column, whatever the directions of the two rockets.</summary>
    public static async Task ApplyDoubleRocketCombo(Bomb_Tile rootBomb, Bomb_Tile swappedBomb, BoardState boardState)
    {
        FireEventWhenMainThread(rootBomb, new QuadRocketFiredEvent { EventInvokedByHint = InvokedByHint(boardState) }, boardState);
        rootBomb.Frozen = true;
        await BombDamage.ShowAsync(AnimationType.QuadRocket, rootBomb, boardState);
        BombDamage.UseUpAfter(BombDamage.DamageBothRowTiles(rootBomb.Position, boardState), rootBomb, boardState).Forget();
    }

    /// <summary>Makes a larger explosion than either bomb alone.</summary>
    public static Task ApplyLargeToLargeCombo(Bomb_Tile rootBomb, Bomb_Tile swappedBomb, BoardState boardState)
    {
        FireEventWhenMainThread(rootBomb, new BombComboExplodeEvent(), boardState);
        BombDamage.UseUpAfter(BombDamage.DamageRadiusTiles(rootBomb.Position, 3, boardState, null), rootBomb, boardState).Forget();
        rootBomb.RunAnimation(new(AnimationType.BombComboExplode, rootBomb, null, rootBomb.Position), null, boardState);
        FireEventWhenMainThread(rootBomb, new HugeBombFiredEvent { EventInvokedByHint = InvokedByHint(boardState) }, boardState);
        return Task.CompletedTask;
    }

    /// <summary>Hits three rows and three columns.</summary>
    public static Task ApplyLargeToRocketCombo(Bomb_Tile rootBomb, Bomb_Tile swappedBomb, BoardState boardState)
    {
        FireEventWhenMainThread(rootBomb, new TripleRocketFiredEvent { EventInvokedByHint = InvokedByHint(boardState) }, boardState);
        rootBomb.RunAnimation(new(AnimationType.TripleRowQuadRocket, rootBomb, null, rootBomb.Position), null, boardState);
        BombDamage.UseUpAfter(BombDamage.DamageTripleRowTiles(rootBomb, boardState), rootBomb, boardState).Forget();
        return Task.CompletedTask;
    }

    /// <summary>Hits everything in play.</summary>
    public static async Task ApplyDoubleRainbowCombo(Bomb_Tile rootBomb, Bomb_Tile swappedBomb, BoardState boardState)
    {
        rootBomb.Frozen = true;
        rootBomb.ResetHealth();
        rootBomb.ResetState();
        swappedBomb.StopTrackingAnimation();
        var fired = new DoubleRainbowBombFiredEvent { EventInvokedByHint = InvokedByHint(boardState) };
        FireEventWhenMainThread(rootBomb, fired, boardState);
        await BombDamage.ShowAsync(AnimationType.RainbowDoubleBombExplode, rootBomb, boardState);
        rootBomb.DestroyTile(boardState);
        BombDamage.DamageRadiusTiles(
            rootBomb.Position, Math.Max(boardState.Cells.Width, boardState.Cells.Height), boardState, null).Forget();
        boardState.RainbowBombActive = false;
    }

    /// <summary>Sends out three homing bombs.</summary>
    public static async Task ApplyHomingToHomingCombo(Bomb_Tile rootBomb, Bomb_Tile swappedBomb, BoardState boardState)
    {
        await TakeOff(rootBomb, boardState);
        boardState.Damage(swappedBomb.Position, 1);
        for (int i = 0; i < 3; i++) BombDamage.DamageHoming(rootBomb, boardState, i != 0, i, BombDamage.DamageSmall, null).Forget();
    }

    /// <summary>A homing bomb carries a rocket to where its line hits most of what the goals need.</summary>
    public static async Task ApplyHomingToRocketCombo(Bomb_Tile rootBomb, Bomb_Tile swappedBomb, bool vertical, BoardState boardState)
    {
        await TakeOff(rootBomb, boardState);
        boardState.Damage(swappedBomb.Position, 1);
        BombDamage.DamageHoming(rootBomb, boardState, false, 0,
            (board, landing, _) => FireRocket(rootBomb, landing, vertical, board).Forget(),
            vertical ? VerticalRowDamageProfile : HorizontalRowDamageProfile).Forget();
    }

    /// <summary>A homing bomb carries a large one.</summary>
    public static async Task ApplyLargeToHomingCombo(Bomb_Tile rootBomb, Bomb_Tile swappedBomb, BoardState boardState)
    {
        const int Radius = 2;
        await TakeOff(rootBomb, boardState);
        BombDamage.DamageHoming(rootBomb, boardState, false, 0, Land,
            (bomb, target) => RadiusBombDamageProfile(bomb, target, Radius)).Forget();

        void Land(BoardState board, Int2 landing, Cell? spreadableCell)
        {
            FireEventWhenMainThread(rootBomb, new LargeBombFiredEvent { EventInvokedByHint = InvokedByHint(board) }, board);
            BombDamage.DamageRadiusTiles(landing, Radius, board, spreadableCell).Forget();
            Show(AnimationType.BombExplodeParticlesOnly, rootBomb, landing, board).Forget();
        }
    }

    static Task TakeOff(Bomb_Tile rootBomb, BoardState boardState)
    {
        rootBomb.Invincible = true;
        return BombDamage.ShowAsync(AnimationType.HomingBombInitial, rootBomb, boardState);
    }

    // On a copy made during the flight, the bomb is still the source's, and nobody sees it land.
    static Task Show(AnimationType type, Bomb_Tile rootBomb, Int2 landing, BoardState boardState) =>
        boardState.IsCopy ? Task.CompletedTask : rootBomb.RunAnimationAsync(new(type, rootBomb, null, landing), null, boardState);

    static async Task FireRocket(Bomb_Tile rootBomb, Int2 landing, bool vertical, BoardState boardState)
    {
        // The flight is over and its bomb has left the board, so nothing else keeps the board from resting until the rocket flies.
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

    // Whether a bomb that lands on one square would hit another.

    public static bool RadiusBombDamageProfile(Int2 bombPosition, Int2 position, int radius) =>
        BombDamage.DistanceBetween(bombPosition, position) <= radius;

    public static bool HorizontalRowDamageProfile(Int2 bombPosition, Int2 position) => bombPosition.Y == position.Y;

    public static bool VerticalRowDamageProfile(Int2 bombPosition, Int2 position) => bombPosition.X == position.X;

    /// <summary>The kinds of combinations, whichever of the two bombs was moved.</summary>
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
