namespace Veyra.Match3;

partial class BombDamage
{
    /// <summary>A tile that a rainbow bomb holds until it acts on it.</summary>
    /// <param name="Position">Where the tile stood when it was chosen.</param>
    /// <param name="CellWasInvincible">What the lock over it gets back.</param>
    readonly record struct RainbowBombDamagePosition(Tile Tile, Int2 Position, bool CellWasInvincible)
    {
        const TileHold Held = TileHold.Frozen | TileHold.Invincible;

        public static RainbowBombDamagePosition Take(Tile tile, Cell? lockCell)
        {
            var taken = new RainbowBombDamagePosition(tile, tile.Position, lockCell is { Invincible: true });
            tile.State = TileState.Exploding;
            tile.Hold(Held);
            if (lockCell is not null) lockCell.Invincible = true;
            return taken;
        }

        public void Release(BoardState boardState)
        {
            Tile.Release(Held);
            // Whoever has taken it off the board meanwhile has the last word.
            if (Tile.State == TileState.Exploding) Tile.State = TileState.AtRest;
            if (boardState.Positioning.AnyCellHasTag(Position, CellTag.Lock, out var cell)) cell!.Invincible = CellWasInvincible;
        }
    }
}
