using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>Fills up with adjacent matches, then paints gems in its colour.</summary>
public sealed class MixingPot_Tile(TileColour spawnColour, ITileArchetype archetype, Int2 position, int health, Int2 size,
    Match3Level.LevelTile levelTile)
    : Tile(archetype, position, health, size, levelTile), IColourSource
{
    /// <summary>Since it was last emptied.</summary>
    public int MixCount;

    public TileColour SpawnColour { get; } = spawnColour;

    public override int LayoutHash => base.LayoutHash * 31 + MixCount;
}

/// <summary>Mixing pots: every third adjacent match or hit paints up to three gems in the pot's colour. Pots stay on the board.</summary>
public class MixingPot_TileArchetype : ReactingTileArchetype<MixingPot_Tile>
{
    const int MixCountToSpawn = 3;

    /// <summary>The most gems painted at a time.</summary>
    const int SpawnOnMixed = 3;

    /// <summary>How many gems a level can expect from a pot.</summary>
    const int GemsExpected = 10;

    /// <summary>The factories of the gems that pots create, one for each colour.</summary>
    [Authored] internal List<StandardColour_TileFactory?> colourTileFactories = [];

    public override bool GetGoalContribution(out int contribution, out Type? goalType, ref BaseFactory factory,
        out ContributionType contributionType, Match3Level level, Match3Level.ILevelTileCell tile)
    {
        var colour = ValidateFactory<MixingPot_TileFactory>(factory).SpawnColour;
        factory = FindTileFactory(colour) ?? throw new InvalidOperationException("Colour tile factory is missing!");
        goalType = typeof(CollectColourTiles_Goal);
        contribution = GemsExpected;
        contributionType = ContributionType.Standard;
        return true;
    }

    /// <summary>The factory of a colour's gems.</summary>
    public StandardColour_TileFactory GetTileFactory(TileColour colour) => FindTileFactory(colour)
        ?? throw new InvalidOperationException(
            $"No {nameof(StandardColour_TileFactory)} set on {nameof(MixingPot_TileArchetype)} for colour: {colour}");

    protected override void React(MixingPot_Tile tile, BoardState boardState)
    {
        tile.MixCount++;
        tile.RunAnimation(new(AnimationType.MixingPotFilled, tile), null, boardState);
        if (tile.MixCount < MixCountToSpawn) return;
        tile.MixCount = 0;
        var paintable = boardState.AllTiles.Where(other => CanPaint(other, tile.SpawnColour, boardState));
        var chosen = paintable.InRandomOrder(boardState).Take(SpawnOnMixed).ToList();
        foreach (var gem in chosen) boardState.MakeAfter(new(AnimationType.TileReplace, tile, gem), MixingPotPainting.Begin(tile, gem));
    }

    static bool CanPaint(Tile tile, TileColour colour, BoardState boardState) =>
        tile is StandardColour_Tile { State: TileState.AtRest, Removed: false, Frozen: false, Invincible: false } gem
        && gem.Colour != colour
        && boardState.Positioning.IsInPlay(tile.Position);

    StandardColour_TileFactory? FindTileFactory(TileColour colour) =>
        colourTileFactories.Find(factory => factory != null && factory.Colour == colour);
}

public class MixingPot_TileFactory : Standard_TileFactory
{
    [Authored] internal TileColour spawnColour;

    public TileColour SpawnColour => spawnColour;

    public override TileColour? ColourOfPiece => spawnColour;

    public override Task<BaseFactory> InColour(TileColour colour, FactoryLibrary library) => library.GetMixingPotColourTileFactory(colour);

    public override Tile CreateTile(Int2 position, BoardState boardState, Match3Level.LevelTile levelTile) =>
        new MixingPot_Tile(spawnColour, TileArchetype, position, StartingHealth, Size, levelTile);
}

/// <summary>Replaces a gem with one in a mixing pot's colour.</summary>
sealed class MixingPotPainting(MixingPot_Tile pot, Tile? gem) : PendingChange
{
    const TileHold Waiting = TileHold.Frozen | TileHold.Invincible;

    public static MixingPotPainting Begin(MixingPot_Tile pot, Tile gem)
    {
        gem.Hold(Waiting);
        return new(pot, gem);
    }

    public override void Make(BoardState boardState)
    {
        // There is nothing to paint if a rule has removed the gem meanwhile.
        if (gem is null || boardState.Tiles[gem.Position] != gem) return;
        try
        {
            var factory = ((MixingPot_TileArchetype)pot.TileArchetype).GetTileFactory(pot.SpawnColour);
            var painted = factory.CreateTile(gem.Position, boardState, default);
            gem.Remove();
            boardState.Tiles[gem.Position] = painted;
        }
        finally
        {
            gem.Release(Waiting);
            boardState.ForceBoardTickBeforeRest();
        }
    }

    public override PendingChange CopyFor(BoardCopy copy) => new MixingPotPainting(pot, copy.Of(gem));
}
