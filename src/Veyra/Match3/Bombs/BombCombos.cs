using Veyra.Events;

namespace Veyra.Match3;

/// <summary>What happens when two bombs are swapped with each other. The one that was moved is the root of the combination.</summary>
public static partial class BombCombos
{
    /// <summary>Carries out a combination. Both bombs have been marked as exploded.</summary>
    public static async Task ApplyBombCombo(Bomb_Tile _rootBomb, Bomb_Tile _swappedBomb, BombTileFactorySet _bombFactories, BoardState _boardState)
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
            BombEvents.FireEventWhenMainThread(_rootBomb, new BombCombinedEvent { BombA = _rootBomb.BombType, BombB = _swappedBomb.BombType }, _boardState);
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
        return TypeOf(first, second) ?? TypeOf(second, first) ?? throw new InvalidOperationException($"Unknown bomb combo: {first} - {second}");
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
}
