using System.Runtime.CompilerServices;

namespace Veyra.Match3;

/// <summary>
/// Finds all matches on a grid: 2 by 2 boxes and runs of three or more, each extended by the rows that cross it. Reuses its lists
/// between calls, so it isn't thread-safe.
/// </summary>
public sealed class MatchAnalyzer
{
    /// <summary>The tiles of the match being built, in the order added.</summary>
    readonly List<Tile> workingTiles = [];

    /// <summary>The run that the match started with.</summary>
    readonly List<Tile> topWorkingTiles = [];

    /// <summary>The tiles where a crossing row was found.</summary>
    readonly List<Tile> workingIntersections = [];

    readonly List<Tile[]> workingRows = [];
    readonly List<Tile> workingSubRow = [];

    readonly List<TileMatch> foundMatches = [];

    ColourLines? colourLines;

    public static bool Matches(Tile? tile, Tile? otherTile) => IsReady(tile) && IsReady(otherTile)
        && tile is IMatchableTile first && otherTile is IMatchableTile second && first.Colour == second.Colour;

    public static bool IsInsideTileGrid(Grid<Tile?> tiles, Int2 position) => tiles.Contains(position);

    /// <summary>Both corners are inclusive.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static bool IsInsideBounds(Int2 position, Int2 min, Int2 max) =>
        position.X >= min.X && position.X <= max.X && position.Y >= min.Y && position.Y <= max.Y;

    /// <summary>All matches of the whole grid.</summary>
    public List<TileMatch> FindMatches(TileGrid tiles, TileSwap? swap) =>
        FindMatches(tiles, false, Int2.Zero, new(tiles.Width, tiles.Height), swap, out _);

    public bool HasMatches(TileGrid tiles, Int2 min, Int2 max)
    {
        FindMatches(tiles, true, min, max, null, out bool found);
        return found;
    }

    /// <summary>Whether a match includes either square of a swap.</summary>
    public bool HasMatches(TileGrid tiles, Int2 min, Int2 max, TileSwap swap)
    {
        foreach (var match in FindMatches(tiles, false, min, max, null, out _))
            if (match.ContainsTileAtPos(swap.TileAStartPosition) || match.ContainsTileAtPos(swap.TileBStartPosition)) return true;
        return false;
    }

    /// <summary>Boxes first, then horizontal runs, then vertical ones; each column by column from the left, top to bottom.</summary>
    /// <param name="stopAtFirst">Only checks whether there is a match. The returned list is then empty.</param>
    /// <param name="min">The first corner of the area to search; both corners are inclusive.</param>
    /// <param name="swap">The move that led here. A match creates its new tile where the move put one of its tiles.</param>
    /// <returns>The analyzer's own list, which the next call clears.</returns>
    public List<TileMatch> FindMatches(TileGrid tiles, bool stopAtFirst, Int2 min, Int2 max, TileSwap? swap, out bool found)
    {
        foundMatches.Clear();
        min = new(Math.Max(min.X, 0), Math.Max(min.Y, 0));
        max = new(Math.Min(max.X, tiles.Width - 1), Math.Min(max.Y, tiles.Height - 1));
        colourLines ??= new(tiles.Width, tiles.Height);
        colourLines.Read(tiles, min, max);
        found = colourLines.FindLines();
        if (!found || stopAtFirst) return foundMatches;
        if (colourLines.Any(LineStarts.Box)) FindBoxes(tiles, min, max, swap);
        if (colourLines.Any(LineStarts.RunRight)) FindRuns(tiles, min, max, swap, TileMatchType.HorizontalRow);
        if (colourLines.Any(LineStarts.RunDown)) FindRuns(tiles, min, max, swap, TileMatchType.VerticalRow);
        return foundMatches;
    }

    static bool IsReady(Tile? tile) => tile is { CanMatch: true, State: TileState.AtRest, Animating: false };

    void FindBoxes(TileGrid tiles, Int2 min, Int2 max, TileSwap? swap)
    {
        for (int place = 0; colourLines!.Next(LineStarts.Box, ref place, out var first);)
        {
            Begin(tiles[first]!);
            workingTiles.Add(tiles[first.X + 1, first.Y]!);
            workingTiles.Add(tiles[first.X, first.Y + 1]!);
            workingTiles.Add(tiles[first.X + 1, first.Y + 1]!);
            Finish(tiles, min, max, swap, TileMatchType.Box, LineStarts.RunRight | LineStarts.RunDown);
        }
    }

    void FindRuns(TileGrid tiles, Int2 min, Int2 max, TileSwap? swap, TileMatchType type)
    {
        bool isRow = type == TileMatchType.HorizontalRow;
        var (begins, crosses) = isRow ? (LineStarts.RunRight, LineStarts.RunDown) : (LineStarts.RunDown, LineStarts.RunRight);
        var step = isRow ? DirectionUtils.Right : DirectionUtils.Down;
        for (int place = 0; colourLines!.Next(begins, ref place, out var square);)
        {
            var first = tiles[square]!;
            Begin(first);
            for (var next = square + step; IsInsideBounds(next, min, max) && Matches(first, tiles[next]); next += step)
                workingTiles.Add(tiles[next]!);
            topWorkingTiles.AddRange(workingTiles);
            Finish(tiles, min, max, swap, type, crosses);
        }
    }

    void Begin(Tile first)
    {
        workingTiles.Clear();
        topWorkingTiles.Clear();
        workingIntersections.Clear();
        workingRows.Clear();
        workingTiles.Add(first);
    }

    /// <param name="crosses">The lines that can cross the match. If the board has none, crossing rows aren't searched for.</param>
    void Finish(TileGrid tiles, Int2 min, Int2 max, TileSwap? swap, TileMatchType type, LineStarts crosses)
    {
        if (colourLines!.Any(crosses)) FindAdditionalIntersectingRows(tiles, min, max);
        // None of its tiles may start another match.
        foreach (var tile in workingTiles) colourLines.Forget(tile.Position);
        if (topWorkingTiles.Count > 0) workingRows.Add([.. topWorkingTiles]);
        bool crossed = workingIntersections.Count > 0;
        foundMatches.Add(new(((IMatchableTile)workingTiles[0]).Colour, [.. workingTiles], crossed ? [.. workingIntersections] : null,
            [.. workingRows], crossed ? TileMatchType.MultiRow : type, swap));
    }

    // Each row found may add tiles that further rows cross, so the search restarts after each.
    void FindAdditionalIntersectingRows(TileGrid tiles, Int2 min, Int2 max)
    {
        while (FindIntersectingRow(tiles, min, max)) { }
    }

    bool FindIntersectingRow(TileGrid tiles, Int2 min, Int2 max)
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

    // The origin, then the tiles in the given direction, then those in the opposite one, nearest first.
    void FindMatchingTilesInRow(Tile origin, Int2 step, TileGrid tiles, Int2 min, Int2 max)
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
