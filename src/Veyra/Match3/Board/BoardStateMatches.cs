using Larkspur.Events;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>Decides which of the matches on a board are resolved now, and applies their effects.</summary>
public sealed class BoardStateMatches(BoardState boardState)
{
    public readonly MatchAnalyzer MatchAnalyzer = new();

    readonly BoardState boardState = boardState;

    /// <summary>The matches of this tick. The analyzer's own list may change when a hook calls it.</summary>
    readonly List<TileMatch> matches = [];

    /// <summary>Tiles already notified of the current match.</summary>
    readonly List<Tile> notified = [];

    /// <summary>Raised for every tile of every resolved match.</summary>
    public event Action<Tile, TileMatch>? TileMatched;

    public event Action<TileMatch>? OnMatch;

    /// <summary>Matches resolved since the board was last at rest.</summary>
    public int CurrentMatchStreak { get; set; }

    public void ResetMatchStreak() => CurrentMatchStreak = 0;

    /// <summary>
    /// Resolves new matches. The player's own, at one of the swapped tiles, is resolved at once; one formed by falling tiles waits
    /// until everything around it is at rest.
    /// </summary>
    /// <returns>Whether any match was resolved.</returns>
    public bool FindNewMatches()
    {
        boardState.Positioning.GetActiveSectionBounds(false, out var min, out var max);
        var lastSwap = boardState.Moves.LastSwap;
        var found = MatchAnalyzer.FindMatches(boardState.Tiles, false, min, max, lastSwap, out bool any);
        if (!any) return false;
        matches.Clear();
        matches.AddRange(found);
        bool taken = false;
        foreach (var match in matches)
        {
            if (!ContainsSwapped(match, lastSwap) && !MatchSurroundedByRestingTiles(match)) continue;
            Take(match);
            taken = true;
        }
        return taken;
    }

    /// <summary>Whether nothing beside the match is moving, or falling into an empty square beside it.</summary>
    public bool MatchSurroundedByRestingTiles(TileMatch match)
    {
        foreach (var tile in match.Tiles)
        {
            foreach (var step in DirectionUtils.DirectionVectors)
            {
                var position = tile.Position + step;
                if (!boardState.Positioning.CellCanAcceptTile(position)) continue;
                if (boardState.Tiles[position] is { } neighbour ? neighbour.State != TileState.AtRest || neighbour.Animating
                    : boardState.Positioning.PositionHasIncomingFallingTiles(position)) return false;
            }
        }
        return true;
    }

    static bool ContainsSwapped(TileMatch match, TileSwap? swap) => swap is not null
        && (match.ContainsTileAtPos(swap.TileA.Position) || (swap.TileB is { } other && match.ContainsTileAtPos(other.Position)));

    void Take(TileMatch match)
    {
        var target = match.MatchWillSpawnBooster ? match.CreateNewTilePosition : new Int2(-1, -1);
        foreach (var tile in match.Tiles)
        {
            if (!tile.Invincible)
            {
                tile.State = TileState.Matched;
                tile.RunAnimation(new(AnimationType.TileMatched, tile, null, target, 0), null, boardState);
            }
            tile.TileArchetype.OnMatched(tile, match, boardState);
            TileMatched?.Invoke(tile, match);
            if (!CellsHearMatches) continue;
            foreach (var cell in boardState.Cells.At(tile.Position)) cell?.CellArchetype.OnMatched(cell, tile, match, boardState);
        }
        NotifyNeighbours(match);
        CurrentMatchStreak++;
        if (boardState.IsWatched)
        {
            EventManager.Fire(this, new TileMatchEvent
            {
                CurrentMatchStreak = CurrentMatchStreak,
                TileColour = match.MatchColour,
                TileCount = match.Tiles.Length,
                Tiles = match.Tiles,
            });
        }
        OnMatch?.Invoke(match);
    }

    bool CellsHearMatches => (boardState.Cells.Hooks & PieceHooks.Match) != 0;

    void NotifyNeighbours(TileMatch match)
    {
        notified.Clear();
        foreach (var tile in match.Tiles)
        {
            foreach (var step in DirectionUtils.DirectionVectors)
            {
                var position = tile.Position + step;
                if (!boardState.Positioning.IsInsideBoard(position) || boardState.Tiles[position] is not { } neighbour) continue;
                if ((neighbour.Hooks & PieceHooks.Match) == 0 && !CellsHearMatches) continue;
                if (notified.Contains(neighbour) || Array.IndexOf(match.Tiles, neighbour) >= 0) continue;
                neighbour.TileArchetype.OnMatchedAdjacent(neighbour, tile, match, boardState);
                foreach (var cell in boardState.Cells.At(position)) cell?.CellArchetype.OnMatchedAdjacent(cell, tile, boardState);
                notified.Add(neighbour);
            }
        }
        notified.Clear();
    }
}
