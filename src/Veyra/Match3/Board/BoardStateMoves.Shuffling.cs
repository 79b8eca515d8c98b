namespace Veyra.Match3;

public sealed partial class BoardStateMoves
{
    /// <summary>Arrangements tried without any match on the board, and then as many with.</summary>
    const int AttemptsOfEachKind = 1000;

    /// <summary>Raised at the end of every shuffle, whatever came of it.</summary>
    public event Action? Shuffle;

    public int ShuffleCount { get; private set; }

    /// <summary>Moves the gems around until there is a move. False when no arrangement with one was found.</summary>
    public bool ShuffleUntilPossibleMove()
    {
        ShuffleCount++;
        Tile[] tiles = [.. boardState.AllTiles.Where(CanBeShuffled)];
        var keys = new float[tiles.Length];
        boardState.Positioning.GetActiveSectionBounds(false, out var min, out var max);
        bool found = false;
        for (int attempt = 0; attempt < 2 * AttemptsOfEachKind && !found; attempt++)
        {
            ShuffleOnce(tiles, keys);
            bool mayMatch = attempt >= AttemptsOfEachKind;
            found = (mayMatch || !boardState.Matches.MatchAnalyzer.HasMatches(boardState.Tiles, min, max)) && IsMovePossible();
        }
        Shuffle?.Invoke();
        return found;
    }

    bool CanBeShuffled(Tile tile) => !preventShufflePositions.Contains(tile.Position)
        && tile.TileArchetype.HasTag(TileTag.StandardColour)
        && tile.CanSwap
        && boardState.Positioning.IsInPlay(tile.Position);

    // Puts the tiles in a random order, then exchanges the first with the last, the second with the last but one, and so on.
    void ShuffleOnce(Tile[] tiles, float[] keys)
    {
        for (int i = 0; i < keys.Length; i++) keys[i] = boardState.Random.Real();
        SortStably(keys, tiles);
        for (int i = 0; i < tiles.Length / 2; i++)
        {
            var other = tiles[tiles.Length - 1 - i];
            Exchange(tiles[i], other, other.Position);
        }
    }

    // Insertion sort: equal keys keep their order, and nothing is allocated in up to two thousand attempts.
    static void SortStably(float[] keys, Tile[] tiles)
    {
        for (int i = 1; i < keys.Length; i++)
        {
            float key = keys[i];
            var tile = tiles[i];
            int to = i;
            for (; to > 0 && keys[to - 1] > key; to--)
            {
                keys[to] = keys[to - 1];
                tiles[to] = tiles[to - 1];
            }
            keys[to] = key;
            tiles[to] = tile;
        }
    }
}
