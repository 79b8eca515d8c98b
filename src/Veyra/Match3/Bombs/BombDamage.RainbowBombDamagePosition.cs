namespace Veyra.Match3;

partial class BombDamage
{
    /// <summary>A tile that a rainbow bomb holds until it acts on it, with what it gives back then.</summary>
    /// <param name="Tile">Null for the bomb's own square.</param>
    /// <param name="Position">Where the tile stood when it was chosen.</param>
    readonly record struct RainbowBombDamagePosition(Tile? Tile, Int2 Position, bool WasFrozen, bool WasInvincible, bool CellWasInvincible)
    {
        public static RainbowBombDamagePosition Hold(Tile tile, Cell? lockCell)
        {
            var held = new RainbowBombDamagePosition(tile, tile.Position, tile.Frozen, tile.Invincible, lockCell is { Invincible: true });
            tile.State = TileState.Exploding;
            tile.Invincible = tile.Frozen = true;
            if (lockCell is not null) lockCell.Invincible = true;
            return held;
        }

        public void Release()
        {
            // Whoever has taken it off the board meanwhile has the last word.
            if (Tile is not { State: TileState.Exploding }) return;
            Tile.State = TileState.AtRest;
            Tile.Frozen = WasFrozen;
            Tile.Invincible = WasInvincible;
        }

        public void ReleaseLock(BoardState boardState)
        {
            if (boardState.Positioning.AnyCellHasTag(Position, CellTag.Lock, out var cell)) cell!.Invincible = CellWasInvincible;
        }
    }
}
