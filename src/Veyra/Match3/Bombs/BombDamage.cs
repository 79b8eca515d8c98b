using Veyra.Events;

namespace Veyra.Match3;

/// <summary>
/// All ways in which bombs damage a board. Each is a sequence that pauses so that the damage is seen to spread; on a board that
/// nobody sees it runs to its end inside the call. Squares that aren't in play take no damage.
/// </summary>
public static partial class BombDamage
{
    /// <summary>Shows a single bomb going off and starts its damage. Ends when the damage has begun.</summary>
    /// <param name="_other">What it was swapped with.</param>
    public static async Task DamageAffectedTiles(Bomb_Tile _tile, Tile? _other, BoardState _boardState)
    {
        bool hinted = BombEvents.InvokedByHint(_boardState);
        try
        {
            switch (_tile.BombType)
            {
                case BombType.Homing:
                    _tile.Invincible = true;
                    await ShowAsync(AnimationType.HomingBombInitial, _tile, _boardState);
                    DamageHoming(_tile, _boardState, false, 0, DamageSmall, null).Forget();
                    break;
                case BombType.Large:
                    BombEvents.FireEventWhenMainThread(_tile, new LargeBombFiredEvent { EventInvokedByHint = hinted }, _boardState);
                    await ShowAsync(AnimationType.BombExplode, _tile, _boardState);
                    UseUpAfter(DamageRadiusTiles(_tile.Position, 2, _boardState, null), _tile, _boardState).Forget();
                    break;
                case BombType.HorizontalRow:
                    BombEvents.FireEventWhenMainThread(_tile, new RocketFiredEvent { EventInvokedByHint = hinted }, _boardState);
                    await ShowAsync(AnimationType.HorizontalRocket, _tile, _boardState);
                    _tile.DestroyTile(_boardState);
                    DamageHorizontalRowTiles(_tile.Position, _boardState, null).Forget();
                    break;
                case BombType.VerticalRow:
                    BombEvents.FireEventWhenMainThread(_tile, new RocketFiredEvent { EventInvokedByHint = hinted }, _boardState);
                    await ShowAsync(AnimationType.VerticalRocket, _tile, _boardState);
                    _tile.DestroyTile(_boardState);
                    DamageVerticalRowTiles(_tile.Position, _boardState, null).Forget();
                    break;
                case BombType.Rainbow:
                    BombEvents.FireEventWhenMainThread(_tile, new RainbowBombFiredEvent { EventInvokedByHint = hinted }, _boardState);
                    DamageColourTiles(_tile, _other, _boardState).Forget();
                    break;
                default:
                    throw new InvalidOperationException($"Invalid bomb type: {_tile.BombType}");
            }
        }
        catch
        {
            // One that stayed behind exploding would never let the board rest.
            _tile.DestroyTile(_boardState);
            throw;
        }
    }

    /// <summary>Hits the four neighbours of a square.</summary>
    public static void DamageSurroundingTiles(Int2 _position, BoardState _boardState)
    {
        foreach (var step in DirectionUtils.DirectionVectors) _boardState.Damage(_position + step, 1);
    }

    /// <summary>Whether damage that travels goes on behind a tile.</summary>
    public static bool PropogateDamage(Tile? _tile) => _tile is not { TileArchetype.PreventBombDamagePropogation: true };

    /// <summary>Where a homing bomb that carries nothing lands: one hit.</summary>
    internal static void DamageSmall(BoardState boardState, Int2 position, Cell? spreadableCell)
    {
        boardState.Damage(position, 1, position);
        boardState.Animation.BoardView.RunAnimation(new BoardAnimationEvent(AnimationType.SmallBombExplode, null, position, 0)).Forget();
    }

    /// <summary>Shows something at the bomb's own square and waits for its end.</summary>
    internal static Task ShowAsync(AnimationType type, Bomb_Tile bomb, BoardState boardState) =>
        bomb.RunAnimationAsync(new(type, bomb, null, bomb.Position), null, boardState);

    /// <summary>
    /// Waits for the damage of a bomb, which as a rule destroys the bomb itself too. It doesn't where the bomb's square is out of
    /// play or the damage has failed.
    /// </summary>
    internal static async Task UseUpAfter(Task damage, Bomb_Tile bomb, BoardState boardState)
    {
        try { await damage; }
        finally { bomb.DestroyTile(boardState); }
    }

    static void ReportGroup(List<Tile> hit, BoardState boardState) =>
        BoardState.InvokeOnGroupTileDamaged(hit, boardState.Animation.BoardView.AnimationsEnabled);
}
