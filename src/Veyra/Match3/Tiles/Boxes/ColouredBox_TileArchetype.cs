using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>Coloured boxes: like plain ones, but only matches of their own colour count.</summary>
public class ColouredBox_TileArchetype : TileArchetype<ColouredBox_Tile>
{
    /// <summary>A coloured box counts once for each hit that it takes.</summary>
    public override bool GetGoalContribution(out int _contribution, out Type? _goalType, ref BaseFactory _factory, out ContributionType _contributionType,
        Match3Level _level, Match3Level.ILevelTileCell _tile)
    {
        _contribution = GetParameter<int>(1, PlacementParameters.At(_tile.ParameterString, 1, _factory));
        _goalType = typeof(CollectTiles_Goal);
        _contributionType = ContributionType.Standard;
        return true;
    }

    protected override void OnTileMatchedAdjacent(ColouredBox_Tile _tile, Tile _matchedTile, TileMatch _match, BoardState _boardState)
    {
        if (_match.MatchColour == _tile.BoxColour) _tile.Damage(1, _boardState);
    }

    protected override int GetTileGoalDistance(ColouredBox_Tile _tile, BoardState _boardState, int _currentRequiredCount) => _tile.Health;
}
