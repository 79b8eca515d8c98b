namespace Veyra.Match3;

public sealed partial class MatchAnalyzer
{
    // Each row found may bring tiles from which further rows cross, so the search begins anew after each.
    void FindAdditionalIntersectingRows(Grid<Tile?> tiles, Int2 min, Int2 max)
    {
        while (FindIntersectingRow(tiles, min, max)) { }
    }

    bool FindIntersectingRow(Grid<Tile?> tiles, Int2 min, Int2 max)
    {
        foreach (var tile in workingTiles)
        {
            foreach (var step in DirectionUtils.DirectionVectors)
            {
                var beside = tile.Position + step;
                if (!IsInsideBounds(beside, min, max) || WorkingTilesContainsPoint(beside) || !Matches(tile, tiles[beside])) continue;
                FindMatchingTilesInRow(tile, step, tiles, min, max);
                if (workingSubRow.Count < 3) continue;
                workingRows.Add([.. workingSubRow]);
                workingIntersections.Add(tile);
                foreach (var added in workingSubRow)
                    if (!WorkingTilesContainsPoint(added.Position)) workingTiles.Add(added);
                return true;
            }
        }
        return false;
    }

    // The origin, then the tiles in the direction, then those against it, nearest first.
    void FindMatchingTilesInRow(Tile origin, Int2 step, Grid<Tile?> tiles, Int2 min, Int2 max)
    {
        workingSubRow.Clear();
        workingSubRow.Add(origin);
        for (var next = origin.Position + step; IsInsideBounds(next, min, max) && Matches(origin, tiles[next]); next += step)
            workingSubRow.Add(tiles[next]!);
        for (var next = origin.Position - step; IsInsideBounds(next, min, max) && Matches(origin, tiles[next]); next -= step)
            workingSubRow.Add(tiles[next]!);
    }

    bool WorkingTilesContainsPoint(Int2 position)
    {
        foreach (var tile in workingTiles)
            if (tile.Position == position) return true;
        return false;
    }
}
