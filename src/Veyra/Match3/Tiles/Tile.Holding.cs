namespace Veyra.Match3;

public partial class Tile
{
    bool frozen, invincible, canMatch = true;
    int freezes, protections, matchBans;

    /// <summary>Can neither fall nor be swapped.</summary>
    public bool Frozen { get => frozen || freezes > 0; set => frozen = value; }

    /// <summary>Takes no damage.</summary>
    public bool Invincible { get => invincible || protections > 0; set => invincible = value; }

    public bool CanMatch { get => canMatch && matchBans == 0; set => canMatch = value; }

    /// <summary>Holds the tile until the matching <see cref="Release"/>.</summary>
    /// <remarks>
    /// Two flights may aim at one tile, and a lock may open meanwhile. So each hold is counted, and what the tile is by itself
    /// stays untouched underneath.
    /// </remarks>
    public void Hold(TileHold _hold) => CountHold(_hold, 1);

    public void Release(TileHold _hold) => CountHold(_hold, -1);

    void CountHold(TileHold hold, int change)
    {
        if ((hold & TileHold.Frozen) != 0) freezes += change;
        if ((hold & TileHold.Invincible) != 0) protections += change;
        if ((hold & TileHold.Unmatchable) != 0) matchBans += change;
    }
}
