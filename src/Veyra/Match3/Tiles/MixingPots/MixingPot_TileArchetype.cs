using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

public class MixingPot_TileArchetype : TileArchetype<MixingPot_Tile>
{
    const int MixCountToSpawn = 3;

    /// <summary>The most gems that one emptying paints.</summary>
    const int SpawnOnMixed = 3;

    /// <summary>What a level may expect of a pot.</summary>
    const int GemsExpected = 10;

    /// <summary>The gems that pots make, one factory for each colour.</summary>
    [Authored] internal List<StandardColour_TileFactory?> colourTileFactories = [];

    public override bool GetGoalContribution(out int _contribution, out Type? _goalType, ref BaseFactory _factory, out ContributionType _contributionType,
        Match3Level _level, Match3Level.ILevelTileCell _tile)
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
        ?? throw new InvalidOperationException($"No {nameof(StandardColour_TileFactory)} set on {nameof(MixingPot_TileArchetype)} for colour: {_colour}");

    protected override void OnTileMatchedAdjacent(MixingPot_Tile _tile, Tile _matchedTile, TileMatch _match, BoardState _boardState) =>
        MixPot(_tile, _boardState);

    protected override void OnTileDamaged(MixingPot_Tile _tile, int _amount, BoardState _boardState)
    {
        _tile.ResetHealth();
        MixPot(_tile, _boardState);
    }

    static void MixPot(MixingPot_Tile tile, BoardState boardState)
    {
        tile.MixCount++;
        tile.RunAnimation(new(AnimationType.MixingPotFilled, tile), null, boardState);
        if (tile.MixCount < MixCountToSpawn) return;
        tile.MixCount = 0;
        var chosen = boardState.AllTiles.Where(other => CanPaint(other, tile.SpawnColour, boardState)).InRandomOrder(boardState).Take(SpawnOnMixed).ToList();
        foreach (var gem in chosen) boardState.MakeAfter(new(AnimationType.TileReplace, tile, gem), MixingPotPainting.Begin(tile, gem));
    }

    static bool CanPaint(Tile tile, TileColour colour, BoardState boardState) =>
        tile is StandardColour_Tile { State: TileState.AtRest, Removed: false, Frozen: false, Invincible: false } gem
        && gem.Colour != colour
        && boardState.Positioning.IsInsideActiveSection(tile.Position, false);

    StandardColour_TileFactory? FindTileFactory(TileColour colour) => colourTileFactories.Find(factory => factory != null && factory.Colour == colour);
}
