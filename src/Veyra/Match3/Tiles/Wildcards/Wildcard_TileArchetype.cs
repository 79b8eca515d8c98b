namespace Veyra.Match3;

/// <summary>A gem without a colour of its own. A swap gives it the one that makes the best match there.</summary>
public class Wildcard_TileArchetype : StandardColour_TileArchetype
{
    /// <summary>In the order in which they are tried; of equally good ones the last is taken.</summary>
    static readonly TileColour[] TransformColours = [.. Enum.GetValues<TileColour>().Where(colour => colour != TileColour.Wildcard)];

    /// <summary>A row of five or more beats everything else; then the number of tiles counts.</summary>
    public static TileMatch GetLargestMatch(TileMatch _matchA, TileMatch _matchB)
    {
        bool firstIsBetter = _matchA.LargestRowLength >= 5
            ? _matchA.LargestRowLength > _matchB.LargestRowLength
            : _matchA.Tiles.Length > _matchB.Tiles.Length;
        return firstIsBetter ? _matchA : _matchB;
    }

    protected override void OnTileAttemptSwap(StandardColour_Tile _tile, Tile? _other, BoardState _boardState)
    {
        // Once it has a colour, it is a gem like any other.
        if (_tile.Colour != TileColour.Wildcard || FindBestMatch(_tile, _boardState) is not { } best) return;
        foreach (var matched in best.Tiles)
            if (matched is StandardColour_Tile { Colour: TileColour.Wildcard } wildcard) wildcard.Colour = best.MatchColour;
        _boardState.MakeAfter(new(AnimationType.WildcardMatched, _tile), WildcardMatch.Begin(best.Tiles));
    }

    static TileMatch? FindBestMatch(StandardColour_Tile tile, BoardState boardState)
    {
        TileMatch? best = null;
        foreach (var colour in TransformColours)
        {
            tile.Colour = colour;
            foreach (var match in boardState.Matches.MatchAnalyzer.FindMatches(boardState.Tiles, null))
                if (match.ContainsTileAtPos(tile.Position)) best = best is { } known ? GetLargestMatch(known, match) : match;
        }
        tile.Colour = TileColour.Wildcard;
        return best;
    }
}
