namespace Veyra.Match3;

/// <summary>Puts a gem in a mixing pot's colour in the place of another.</summary>
sealed class MixingPotPainting(MixingPot_Tile pot, Tile? gem) : PendingChange
{
    const TileHold Waiting = TileHold.Frozen | TileHold.Invincible;

    public static MixingPotPainting Begin(MixingPot_Tile pot, Tile gem)
    {
        gem.Hold(Waiting);
        return new(pot, gem);
    }

    public override void Make(BoardState _boardState)
    {
        // Nothing to paint when some rule has taken the gem off meanwhile.
        if (gem is null || _boardState.Tiles[gem.Position] != gem) return;
        try
        {
            var painted = ((MixingPot_TileArchetype)pot.TileArchetype).GetTileFactory(pot.SpawnColour).CreateTile(gem.Position, _boardState, default);
            gem.Remove();
            _boardState.Tiles[gem.Position] = painted;
        }
        finally
        {
            gem.Release(Waiting);
            _boardState.ForceBoardTickBeforeRest();
        }
    }

    public override PendingChange CopyFor(BoardCopy _copy) => new MixingPotPainting(pot, _copy.Of(gem));
}
