namespace Veyra.Match3;

partial class GravityCollectible_TileArchetype
{
    /// <summary>The first thing in its way, if there is one: whoever helps the player strikes that.</summary>
    protected override IEnumerable<GoalDestroyInfo> GetTileGoalDestroyPositions(Tile _tile, BoardState _boardState)
    {
        var position = _tile.Position;
        // A way that leads in a circle holds nothing new after one round.
        for (int squares = _boardState.Tiles.Items.Length; squares > 0; squares--)
        {
            if (FindNextSquare(position, _boardState) is not { } next) yield break;
            if (IsObstructed(next, _boardState))
            {
                yield return new GoalDestroyInfo(next, 1);
                yield break;
            }
            position = next;
        }
    }

    // What falls moves out of the way by itself, and another piece of this kind has the same obstacle.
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

    // Only to squares that nothing reaches from straight above.
    static bool CanSlideTo(Int2 side, Int2 blocked, BoardState boardState)
    {
        var above = side - new Int2(0, 1);
        return LetsTilesThrough(side, boardState)
            && !boardState.Positioning.IsWallBetweenPositions(side, blocked)
            && boardState.Positioning.IsInsideBoard(above)
            && !boardState.Positioning.CellCanAcceptTile(above);
    }
}
