namespace Veyra.Match3;

/// <summary>A gravity collectible for boards on which the way out isn't straight.</summary>
public class GravityCollectibleComplex_TileArchetype : GravityCollectible_TileArchetype
{
    /// <summary>The length of the shortest way to a square that holds no tiles, whichever way tiles fall.</summary>
    protected override int GetTileGoalDistance(Tile _tile, BoardState _boardState, int _currentRequiredCount)
    {
        if (IsExit(_tile.Position, _boardState)) return 0;
        int width = _boardState.Tiles.Width, height = _boardState.Tiles.Height;
        // Every square comes into this queue once, nearest first. Distances count from 1, so that 0 means not reached.
        Span<Int2> queue = stackalloc Int2[width * height];
        Span<int> distances = stackalloc int[width * height];
        int reached = 1;
        queue[0] = _tile.Position;
        distances[_tile.Position.X * height + _tile.Position.Y] = 1;
        for (int i = 0; i < reached; i++)
        {
            var position = queue[i];
            int distance = distances[position.X * height + position.Y];
            foreach (var step in DirectionUtils.DirectionVectors)
            {
                var next = position + step;
                if (_boardState.Positioning.IsWallBetweenPositions(position, next)) continue;
                if (IsExit(next, _boardState)) return distance;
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
