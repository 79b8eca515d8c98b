namespace Veyra.Match3;

/// <summary>A gem without a colour of its own. A swap gives it the one that makes the best match there.</summary>
public class Wildcard_TileArchetype : StandardColour_TileArchetype, IColourChooser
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

    /// <summary>Once it has a colour, it is a gem like any other.</summary>
    public TileMatch? FindBestMatch(Tile _tile, BoardState _boardState)
    {
        if (_tile is not StandardColour_Tile { Colour: TileColour.Wildcard } wildcard) return null;
        TileMatch? best = null;
        // What reaches beyond the section in play won't match, and the colour would be spent for nothing.
        _boardState.Positioning.GetActiveSectionBounds(false, out var min, out var max);
        foreach (var colour in TransformColours)
        {
            wildcard.Colour = colour;
            foreach (var match in _boardState.Matches.MatchAnalyzer.FindMatches(_boardState.Tiles, false, min, max, null, out _))
                if (match.ContainsTileAtPos(wildcard.Position)) best = best is { } known ? GetLargestMatch(known, match) : match;
        }
        wildcard.Colour = TileColour.Wildcard;
        return best;
    }

    protected override void OnTileAttemptSwap(StandardColour_Tile _tile, Tile? _other, BoardState _boardState)
    {
        if (FindBestMatch(_tile, _boardState) is not { } best) return;
        foreach (var matched in best.Tiles)
            if (matched is StandardColour_Tile { Colour: TileColour.Wildcard } wildcard) wildcard.Colour = best.MatchColour;
        _boardState.MakeAfter(new(AnimationType.WildcardMatched, _tile), WildcardMatch.Begin(best.Tiles));
    }
}

/// <summary>Makes gems that take on a colour when they are swapped.</summary>
public class Wildcard_TileFactory : TileFactory
{
    public override int StartingHealth => 1;

    public override Tile CreateTile(Int2 _position, BoardState _boardState, Match3Level.LevelTile _levelTile) =>
        new StandardColour_Tile(TileArchetype, _position, StartingHealth, TileColour.Wildcard, _levelTile);
}

/// <summary>Lets the tiles of a wildcard's match go, so that the board takes it.</summary>
sealed class WildcardMatch(Tile?[] tiles) : PendingChange
{
    const TileHold Waiting = TileHold.Frozen | TileHold.Invincible | TileHold.Unmatchable;

    public static WildcardMatch Begin(Tile[] tiles)
    {
        foreach (var tile in tiles) tile.Hold(Waiting);
        return new(tiles);
    }

    public override void Make(BoardState _boardState)
    {
        foreach (var tile in tiles) tile?.Release(Waiting);
    }

    public override PendingChange CopyFor(BoardCopy _copy) => new WildcardMatch(Array.ConvertAll(tiles, tile => _copy.Of(tile)));
}
