using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>Fills up with the matches beside it, and then paints gems in its colour.</summary>
public sealed class MixingPot_Tile(TileColour _spawnColour, ITileArchetype _archetype, Int2 _position, int _health, Int2 _size,
    Match3Level.LevelTile _levelTile)
    : Tile(_archetype, _position, _health, _size, _levelTile), IColourSource
{
    /// <summary>Since it was last emptied.</summary>
    public int MixCount;

    public TileColour SpawnColour { get; } = _spawnColour;

    public override int LayoutHash => base.LayoutHash * 31 + MixCount;
}

/// <summary>Mixing pots: every third match or hit paints up to three gems in the colour of the pot. They stay.</summary>
public class MixingPot_TileArchetype : ReactingTileArchetype<MixingPot_Tile>
{
    const int MixCountToSpawn = 3;

    /// <summary>The most gems that one emptying paints.</summary>
    const int SpawnOnMixed = 3;

    /// <summary>What a level may expect of a pot.</summary>
    const int GemsExpected = 10;

    /// <summary>The gems that pots make, one factory for each colour.</summary>
    [Authored] internal List<StandardColour_TileFactory?> colourTileFactories = [];

    public override bool GetGoalContribution(out int _contribution, out Type? _goalType, ref BaseFactory _factory,
        out ContributionType _contributionType, Match3Level _level, Match3Level.ILevelTileCell _tile)
    {
        var colour = ValidateFactory<MixingPot_TileFactory>(_factory).SpawnColour;
        _factory = FindTileFactory(colour) ?? throw new InvalidOperationException("Colour tile factory is missing!");
        _goalType = typeof(CollectColourTiles_Goal);
        _contribution = GemsExpected;
        _contributionType = ContributionType.Standard;
        return true;
    }

    /// <summary>The factory of a colour's gems.</summary>
    public StandardColour_TileFactory GetTileFactory(TileColour _colour) => FindTileFactory(_colour)
        ?? throw new InvalidOperationException(
            $"No {nameof(StandardColour_TileFactory)} set on {nameof(MixingPot_TileArchetype)} for colour: {_colour}");

    protected override void React(MixingPot_Tile _tile, BoardState _boardState)
    {
        _tile.MixCount++;
        _tile.RunAnimation(new(AnimationType.MixingPotFilled, _tile), null, _boardState);
        if (_tile.MixCount < MixCountToSpawn) return;
        _tile.MixCount = 0;
        var paintable = _boardState.AllTiles.Where(other => CanPaint(other, _tile.SpawnColour, _boardState));
        var chosen = paintable.InRandomOrder(_boardState).Take(SpawnOnMixed).ToList();
        foreach (var gem in chosen) _boardState.MakeAfter(new(AnimationType.TileReplace, _tile, gem), MixingPotPainting.Begin(_tile, gem));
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

    public override Task<BaseFactory> InColour(TileColour _colour, FactoryLibrary _library) =>
        _library.GetMixingPotColourTileFactory(_colour);

    public override Tile CreateTile(Int2 _position, BoardState _boardState, Match3Level.LevelTile _levelTile) =>
        new MixingPot_Tile(spawnColour, TileArchetype, _position, StartingHealth, Size, _levelTile);
}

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
            var factory = ((MixingPot_TileArchetype)pot.TileArchetype).GetTileFactory(pot.SpawnColour);
            var painted = factory.CreateTile(gem.Position, _boardState, default);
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
