using Larkspur.Events;
using Larkspur.Utilities;
using Veyra.Events;
using static Veyra.Match3.BombEvents;

namespace Veyra.Match3;

/// <summary>
/// All the ways in which bombs damage a board. Each is a sequence with pauses, to show the damage spreading; on a board that isn't
/// shown, it is complete when the call returns. Squares out of play take no damage.
/// </summary>
public static partial class BombDamage
{
    /// <summary>Shows a single bomb going off and starts its damage. Completes when the damage has begun.</summary>
    /// <param name="other">What it was swapped with.</param>
    public static async Task DamageAffectedTiles(Bomb_Tile tile, Tile? other, BoardState boardState)
    {
        bool hinted = InvokedByHint(boardState);
        try
        {
            switch (tile.BombType)
            {
                case BombType.Homing:
                    tile.Invincible = true;
                    await ShowAsync(AnimationType.HomingBombInitial, tile, boardState);
                    DamageHoming(tile, boardState, false, 0, DamageSmall, null).Forget();
                    break;
                case BombType.Large:
                    FireEventWhenMainThread(tile, new LargeBombFiredEvent { EventInvokedByHint = hinted }, boardState);
                    await ShowAsync(AnimationType.BombExplode, tile, boardState);
                    UseUpAfter(DamageRadiusTiles(tile.Position, 2, boardState, null), tile, boardState).Forget();
                    break;
                case BombType.HorizontalRow:
                    FireEventWhenMainThread(tile, new RocketFiredEvent { EventInvokedByHint = hinted }, boardState);
                    await ShowAsync(AnimationType.HorizontalRocket, tile, boardState);
                    tile.DestroyTile(boardState);
                    DamageHorizontalRowTiles(tile.Position, boardState, null).Forget();
                    break;
                case BombType.VerticalRow:
                    FireEventWhenMainThread(tile, new RocketFiredEvent { EventInvokedByHint = hinted }, boardState);
                    await ShowAsync(AnimationType.VerticalRocket, tile, boardState);
                    tile.DestroyTile(boardState);
                    DamageVerticalRowTiles(tile.Position, boardState, null).Forget();
                    break;
                case BombType.Rainbow:
                    FireEventWhenMainThread(tile, new RainbowBombFiredEvent { EventInvokedByHint = hinted }, boardState);
                    DamageColourTiles(tile, other, boardState).Forget();
                    break;
                default:
                    throw new InvalidOperationException($"Invalid bomb type: {tile.BombType}");
            }
        }
        catch
        {
            // A bomb left exploding would never let the board rest.
            tile.DestroyTile(boardState);
            throw;
        }
    }

    /// <summary>Hits the four neighbours of a square.</summary>
    public static void DamageSurroundingTiles(Int2 position, BoardState boardState)
    {
        foreach (var step in DirectionUtils.DirectionVectors) boardState.Damage(position + step, 1);
    }

    /// <summary>Whether travelling damage continues past a tile.</summary>
    public static bool PropogateDamage(Tile? tile) => tile is not { TileArchetype.PreventBombDamagePropogation: true };

    /// <summary>What a homing bomb that carries nothing does when it lands: one hit.</summary>
    internal static void DamageSmall(BoardState boardState, Int2 position, Cell? spreadableCell)
    {
        boardState.Damage(position, 1, position);
        boardState.Animation.BoardView.RunAnimation(new BoardAnimationEvent(AnimationType.SmallBombExplode, null, position, 0)).Forget();
    }

    /// <summary>Plays an animation on the bomb's own square, and waits until it ends.</summary>
    internal static Task ShowAsync(AnimationType type, Bomb_Tile bomb, BoardState boardState) =>
        bomb.RunAnimationAsync(new(type, bomb, null, bomb.Position), null, boardState);

    /// <summary>
    /// Waits for a bomb's damage, then destroys the bomb. Usually the damage has already done so, unless the bomb's square is out
    /// of play or the damage failed.
    /// </summary>
    internal static async Task UseUpAfter(Task damage, Bomb_Tile bomb, BoardState boardState)
    {
        try { await damage; }
        finally { bomb.DestroyTile(boardState); }
    }

    static void ReportGroup(List<Tile> hit, BoardState boardState) =>
        BoardState.InvokeOnGroupTileDamaged(hit, boardState.Animation.BoardView.AnimationsEnabled);

    /// <summary>Copies a spreading cell to another square, if there is room for it.</summary>
    /// <returns>Whether the square has such a cell now, so that it can spread further.</returns>
    public static bool SpawnSpreadable(Cell spreadableCell, Int2 spawnPos, BoardState boardState)
    {
        if (!boardState.Positioning.IsInPlay(spawnPos)) return false;
        var place = new Int3(spawnPos, spreadableCell.Position.Z);
        if (boardState.Cells[place] is not null) return true;
        if (boardState.Cells[spawnPos.X, spawnPos.Y, 0] is not { CellArchetype.AllowTiles: true }) return false;
        var tile = boardState.Tiles[spawnPos];
        if (tile is { Health: > 0 } && tile.TileArchetype.HasTag(TileTag.Obstacle)) return false;
        var cell = spreadableCell.Clone(place);
        boardState.Cells[place] = cell;
        cell.CellArchetype.OnSpawned(cell, tile, boardState);
        return true;
    }

    /// <summary>The cell on a square that spreads with damage, if any.</summary>
    static Cell? FindSpreadable(Int2 position, BoardState boardState) =>
        boardState.Positioning.AnyCellHasTag(position, CellTag.DamageSpreadable, out var cell) ? cell : null;

    /// <summary>A circular explosion, ring by ring. Tiles that stop damage shield the squares behind them.</summary>
    /// <param name="spreadableCell">The cell that the explosion spreads; if null, the first suitable one that it meets.</param>
    public static Task DamageRadiusTiles(Int2 bombTilePos, int radius, BoardState boardState, Cell? spreadableCell) =>
        new RadiusBlast(bombTilePos, radius, boardState, spreadableCell).Run();

    internal static float DistanceBetween(Int2 first, Int2 second)
    {
        float x = first.X - second.X, y = first.Y - second.Y;
        return MathF.Sqrt(x * x + y * y);
    }

    /// <summary>Whether a bomb that lands on one square would hit another.</summary>
    public delegate bool DamageProfile(Int2 bombPosition, Int2 targetPosition);

    /// <summary>One circular explosion, whose reach is decided before it does any damage.</summary>
    sealed class RadiusBlast
    {
        readonly Int2 centre;
        readonly BoardState boardState;
        Cell? spreadableCell;

        /// <summary>The squares by their distance from the centre, rounded up.</summary>
        readonly List<Int2>[] rings;

        /// <summary>Every tile on a line from the centre, whether or not it is still there when its ring is hit.</summary>
        readonly List<Tile> markedTiles = [];

        readonly HashSet<Int2> spreadPositions = [];

        public RadiusBlast(Int2 centre, int radius, BoardState boardState, Cell? spreadableCell)
        {
            this.centre = centre;
            this.boardState = boardState;
            this.spreadableCell = spreadableCell;
            rings = new List<Int2>[Math.Max(0, radius + 1)];
            var reached = new Grid<bool>(boardState.Tiles.Width, boardState.Tiles.Height);
            for (int i = 0; i < rings.Length; i++)
            {
                rings[i] = [];
                foreach (var position in boardState.AllPositions)
                {
                    if (reached[position] || DistanceBetween(position, centre) > i || !boardState.Positioning.IsInPlay(position)) continue;
                    reached[position] = true;
                    bool isShielded = MarkTiles(position);
                    MarkSpreading(position);
                    if (!isShielded) rings[i].Add(position);
                }
            }
        }

        public async Task Run()
        {
            var left = new List<Tile>(markedTiles);
            for (int i = 0; i < rings.Length; i++)
            {
                if (rings[i].Count == 0) continue;
                foreach (var position in rings[i])
                {
                    if (boardState.Damage(position, 1, centre) is { } tile) left.Remove(tile);
                    Spread(position);
                }
                if (i < rings.Length - 1)
                    await boardState.Animation.WaitDelay(boardState.Animation.BoardView.AnimationSettings.RadiusBombSpreadSpeed);
                else DamageMovedTiles(left);
            }
            ReportGroup(markedTiles, boardState);
        }

        /// <summary>Marks the tiles on the way to a square. Returns true when one before it stops the damage.</summary>
        bool MarkTiles(Int2 position)
        {
            foreach (var point in PositionUtilities.GetPointsOnLine(centre, position))
            {
                if (!boardState.Positioning.IsInsideBoard(point) || boardState.Tiles[point] is not { } tile) continue;
                if (!markedTiles.Contains(tile)) markedTiles.Add(tile);
                if (!PropogateDamage(tile)) return point != position;
            }
            return false;
        }

        /// <summary>Marks the squares along the way that a cell may spread to, starting from the first such cell.</summary>
        void MarkSpreading(Int2 position)
        {
            bool spreading = spreadableCell is not null;
            foreach (var point in PositionUtilities.GetPointsOnLine(centre, position))
            {
                if (!boardState.Positioning.CellCanAcceptTile(point)) spreading = false;
                else if (spreading) spreadPositions.Add(point);
                else if (FindSpreadable(point, boardState) is { } found)
                {
                    spreadableCell = found;
                    spreading = true;
                }
            }
        }

        /// <summary>Hits the tiles that left their square before its ring was hit.</summary>
        void DamageMovedTiles(List<Tile> tiles)
        {
            foreach (var tile in tiles)
            {
                tile.Damage(1, boardState, centre);
                Spread(tile.Position);
            }
        }

        void Spread(Int2 position)
        {
            if (spreadableCell is { } cell && spreadPositions.Contains(position)) SpawnSpreadable(cell, position, boardState);
        }
    }
}

/// <summary>Fires the events of bombs.</summary>
static class BombEvents
{
    /// <summary>Whether bombs go off on a board that isn't shown.</summary>
    public static bool InvokedByHint(BoardState boardState) => !boardState.Animation.BoardView.AnimationsEnabled;

    /// <remarks>A copied board fires only events that say where they come from.</remarks>
    public static void FireEventWhenMainThread<T>(Tile sender, T record, BoardState boardState) where T : struct
    {
        if (ThreadUtilities.IsEngineMainThread && (record is IBoosterEvent || !boardState.IsCopy)) EventManager.Fire(sender, record);
    }
}

/// <summary>The live event that counts gems cleared together. Without this service, the event isn't running.</summary>
public interface ICascadeEvent
{
    bool IsEventActive { get; }
}
