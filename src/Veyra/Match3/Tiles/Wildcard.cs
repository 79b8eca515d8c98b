namespace Veyra.Match3;

/// <summary>A gem without a colour of its own. When swapped, it takes the colour that makes the best match.</summary>
public class Wildcard_TileArchetype : StandardColour_TileArchetype, IColourChooser
{
    /// <summary>In the order in which they are tried. Of equally good ones, the last wins.</summary>
    static readonly TileColour[] TransformColours = [.. Enum.GetValues<TileColour>().Where(colour => colour != TileColour.Wildcard)];

    /// <summary>A row of five or more beats everything else; then the number of tiles counts.</summary>
    public static TileMatch GetLargestMatch(TileMatch matchA, TileMatch matchB)
    {
        bool firstIsBetter = matchA.LargestRowLength >= 5
            ? matchA.LargestRowLength > matchB.LargestRowLength
            : matchA.Tiles.Length > matchB.Tiles.Length;
        return firstIsBetter ? matchA : matchB;
    }

    /// <summary>Once it has a colour, it is a gem like any other.</summary>
    public TileMatch? FindBestMatch(Tile tile, BoardState boardState)
    {
        if (tile is not StandardColour_Tile { Colour: TileColour.Wildcard } wildcard) return null;
        TileMatch? best = null;
        // Matches that extend beyond the section in play don't count, and would waste the colour.
        boardState.Positioning.GetActiveSectionBounds(false, out var min, out var max);
        foreach (var colour in TransformColours)
        {
            wildcard.Colour = colour;
            foreach (var match in boardState.Matches.MatchAnalyzer.FindMatches(boardState.Tiles, false, min, max, null, out _))
                if (match.ContainsTileAtPos(wildcard.Position)) best = best is { } known ? GetLargestMatch(known, match) : match;
        }
        wildcard.Colour = TileColour.Wildcard;
        return best;
    }

    protected override void OnTileAttemptSwap(StandardColour_Tile tile, Tile? other, BoardState boardState)
    {
        if (FindBestMatch(tile, boardState) is not { } best) return;
        foreach (var matched in best.Tiles)
            if (matched is StandardColour_Tile { Colour: TileColour.Wildcard } wildcard) wildcard.Colour = best.MatchColour;
        boardState.MakeAfter(new(AnimationType.WildcardMatched, tile), WildcardMatch.Begin(best.Tiles));
    }
}

/// <summary>Creates gems that take on a colour when swapped.</summary>
public class Wildcard_TileFactory : TileFactory
{
    public override int StartingHealth => 1;

    public override Tile CreateTile(Int2 position, BoardState boardState, Match3Level.LevelTile levelTile) =>
        new StandardColour_Tile(TileArchetype, position, StartingHealth, TileColour.Wildcard, levelTile);
}

/// <summary>Releases the tiles of a wildcard's match, so that the board can match them.</summary>
sealed class WildcardMatch(Tile?[] tiles) : PendingChange
{
    const TileHold Waiting = TileHold.Frozen | TileHold.Invincible | TileHold.Unmatchable;

    public static WildcardMatch Begin(Tile[] tiles)
    {
        foreach (var tile in tiles) tile.Hold(Waiting);
        return new(tiles);
    }

    public override void Make(BoardState boardState)
    {
        foreach (var tile in tiles) tile?.Release(Waiting);
    }

    public override PendingChange CopyFor(BoardCopy copy) => new WildcardMatch(Array.ConvertAll(tiles, tile => copy.Of(tile)));
}
