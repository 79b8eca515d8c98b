namespace Veyra.Match3;

partial class Match3Level
{
    /// <summary>A fingerprint of what makes the level's play: pieces, colours, goals and spawners, but neither moves nor walls.</summary>
    public int LayoutHash
    {
        get
        {
            int hash = 17;
            foreach (var tile in AllTiles()) hash = Fold(hash, TextHash.Of(tile.Tile.OrNull()?.Name), tile.Position.GetHashCode());
            foreach (var cell in AllCells()) hash = Fold(hash, TextHash.Of(cell.Cell.OrNull()?.Name), cell.Position.GetHashCode());
            foreach (var colour in AvailableColourTiles) hash = Fold(hash, (int)colour.Colour, HashOf(colour.AmountAvailable));
            if (UseAvailableColourAsInitialSpawn)
                foreach (var colour in InitialSpawnColourTiles) hash = Fold(hash, (int)colour.Colour, HashOf(colour.AmountAvailable));
            foreach (var goal in Goals)
                if (goal != null) hash = hash * 31 + goal.SettingsHash;
            foreach (var spawner in Spawners)
                if (spawner is not null) hash = hash * 31 + spawner.SettingsHash;
            return hash;
        }
    }

    static int Fold(int hash, int first, int second) => (hash * 31 + first) * 31 + second;

    static int HashOf(float amount) => amount == 0 ? 0 : BitConverter.SingleToInt32Bits(amount);
}
