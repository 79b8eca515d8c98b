using Larkspur.Events;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>A piece that falls like any other and is collected where it can fall no further.</summary>
public partial class GravityCollectible_TileArchetype : TileArchetype<Tile>
{
    protected override void OnTileTick(Tile _tile, BoardState _boardState) => CheckTileBottomOfBoard(_tile, _boardState);

    /// <summary>The steps that it still has to fall. A way that leads in a circle ends after one round.</summary>
    protected override int GetTileGoalDistance(Tile _tile, BoardState _boardState, int _currentRequiredCount)
    {
        var position = _tile.Position;
        int steps = 0;
        for (int squares = _boardState.Tiles.Items.Length; squares > 0; squares--)
        {
            if (_boardState.Positioning.GetCellAtPosition(position) is not { } cell) break;
            position = cell.CellArchetype.GetFallPosition(cell, _boardState);
            steps++;
            if (!LetsTilesThrough(position, _boardState)) break;
        }
        return steps;
    }

    void CheckTileBottomOfBoard(Tile tile, BoardState boardState)
    {
        // It stays on the board for some ticks after it was collected.
        if (tile.State == TileState.Destroyed || boardState.Positioning.GetCellAtPosition(tile.Position, true) is not { } cell) return;
        var next = cell.CellArchetype.GetFallPosition(cell, boardState);
        if (LetsTilesThrough(next, boardState) || boardState.Positioning.IsWallBetweenPositions(tile.Position, next)) return;
        tile.DestroyTile(boardState);
        tile.AnnounceCleared(boardState);
        if (!boardState.FiresEvents) return;
        EventManager.Fire("EvidenceCollected", this);
        EventManager.Fire(this, new Au_Match3TileBaseEvent(Au_TileTypes.GravityCollectable, Au_TileAction.Collected));
    }

    /// <summary>Whether tiles can stand on a square or fall through it.</summary>
    static bool LetsTilesThrough(Int2 position, BoardState boardState) => boardState.Positioning.GetCellAtPosition(position, true, true) is not null;
}
