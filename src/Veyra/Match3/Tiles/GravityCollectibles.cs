using Larkspur.Events;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>A piece that falls like any other and is collected where it can fall no further.</summary>
public class GravityCollectible_TileArchetype : TileArchetype<Tile>
{
    protected override void OnTileTick(Tile tile, BoardState boardState) => CheckTileBottomOfBoard(tile, boardState);

    /// <summary>How many steps it still has to fall. A circular path ends after one round.</summary>
    protected override int GetTileGoalDistance(Tile tile, BoardState boardState, int currentRequiredCount)
    {
        var position = tile.Position;
        int steps = 0;
        for (int squares = boardState.Tiles.Items.Length; squares > 0; squares--)
        {
            if (boardState.Positioning.GetCellAtPosition(position) is not { } cell) break;
            position = cell.CellArchetype.GetFallPosition(cell, boardState);
            steps++;
            if (!LetsTilesThrough(position, boardState)) break;
        }
        return steps;
    }

    void CheckTileBottomOfBoard(Tile tile, BoardState boardState)
    {
        // It stays on the board for some ticks after it was collected.
        if (tile.State == TileState.Destroyed || !LeavesFrom(tile.Position, boardState)) return;
        tile.DestroyTile(boardState);
        tile.AnnounceCleared(boardState);
        if (!boardState.FiresEvents) return;
        EventManager.Fire("EvidenceCollected", this);
        EventManager.Fire(this, new Au_Match3TileBaseEvent(Au_TileTypes.GravityCollectable, Au_TileAction.Collected));
    }

    /// <summary>Whether the path ends after this square, without a wall to block it.</summary>
    internal static bool LeavesFrom(Int2 position, BoardState boardState)
    {
        if (boardState.Positioning.GetCellAtPosition(position, true) is not { } cell) return false;
        var next = cell.CellArchetype.GetFallPosition(cell, boardState);
        return !LetsTilesThrough(next, boardState) && !boardState.Positioning.IsWallBetweenPositions(position, next);
    }

    /// <summary>Whether tiles can stand on a square or fall through it.</summary>
    static bool LetsTilesThrough(Int2 position, BoardState boardState) =>
        boardState.Positioning.GetCellAtPosition(position, true, true) is not null;

    /// <summary>The first obstacle in its way, if any, as a target for whatever helps the player.</summary>
    protected override IEnumerable<GoalDestroyInfo> GetTileGoalDestroyPositions(Tile tile, BoardState boardState)
    {
        var position = tile.Position;
        // A circular path has nothing new after one round.
        for (int squares = boardState.Tiles.Items.Length; squares > 0; squares--)
        {
            if (FindNextSquare(position, boardState) is not { } next) yield break;
            if (IsObstructed(next, boardState))
            {
                yield return new GoalDestroyInfo(next, 1);
                yield break;
            }
            position = next;
        }
    }

    // Falling tiles get out of the way by themselves, and another piece of this kind has the same obstacle.
    bool IsObstructed(Int2 position, BoardState boardState)
    {
        var tile = boardState.Tiles[position];
        if (tile is not { State: TileState.AtRest } && !boardState.Positioning.AnyCellHasTag(position, CellTag.Blocker)) return false;
        return tile is null || !ReferenceEquals(tile.TileArchetype, this);
    }

    static Int2? FindNextSquare(Int2 position, BoardState boardState)
    {
        if (boardState.Positioning.GetCellAtPosition(position) is not { } cell) return null;
        var next = cell.CellArchetype.GetFallPosition(cell, boardState);
        if (!boardState.Positioning.IsInsideBoard(next)) return null;
        if (LetsTilesThrough(next, boardState)) return next;
        if (cell.Gravity != Direction.Down) return null;
        var right = next + new Int2(1, 0);
        if (CanSlideTo(right, next, boardState)) return right;
        var left = next - new Int2(1, 0);
        return CanSlideTo(left, next, boardState) ? left : null;
    }

    // Only to squares that nothing can reach from directly above.
    static bool CanSlideTo(Int2 side, Int2 blocked, BoardState boardState)
    {
        var above = side - new Int2(0, 1);
        return LetsTilesThrough(side, boardState)
            && !boardState.Positioning.IsWallBetweenPositions(side, blocked)
            && boardState.Positioning.IsInsideBoard(above)
            && !boardState.Positioning.CellCanAcceptTile(above);
    }
}

public class GravityCollectableComplex_TileFactory : Standard_TileFactory;

/// <summary>A gravity collectible for boards where the way out isn't straight.</summary>
public class GravityCollectibleComplex_TileArchetype : GravityCollectible_TileArchetype
{
    /// <summary>The shortest distance to a square that can't hold tiles, whatever the direction of gravity.</summary>
    protected override int GetTileGoalDistance(Tile tile, BoardState boardState, int currentRequiredCount)
    {
        if (IsExit(tile.Position, boardState)) return 0;
        int width = boardState.Tiles.Width, height = boardState.Tiles.Height;
        // Every square enters this queue once, nearest first. Distances count from 1, so that 0 means not reached.
        Span<Int2> queue = stackalloc Int2[width * height];
        Span<int> distances = stackalloc int[width * height];
        int reached = 1;
        queue[0] = tile.Position;
        distances[tile.Position.X * height + tile.Position.Y] = 1;
        for (int i = 0; i < reached; i++)
        {
            var position = queue[i];
            int distance = distances[position.X * height + position.Y];
            foreach (var step in DirectionUtils.DirectionVectors)
            {
                var next = position + step;
                if (boardState.Positioning.IsWallBetweenPositions(position, next)) continue;
                if (IsExit(next, boardState)) return distance;
                ref int known = ref distances[next.X * height + next.Y];
                if (known != 0) continue;
                known = distance + 1;
                queue[reached++] = next;
            }
        }
        EngineLog.Error("Failed to find path for complex gravity collectible", this);
        return 0;
    }

    static bool IsExit(Int2 position, BoardState boardState) => !boardState.Positioning.CellCanAcceptTile(position);
}
