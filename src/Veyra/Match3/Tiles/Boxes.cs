using System.Globalization;
using Larkspur.Events;
using Veyra.Events;
using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>A box that adds coins to the level's reward.</summary>
public class Box_AddCash_TileArchetype : Box_TileArchetype
{
    [Authored] internal int cashToAdd = 1;

    protected override void OnTileDestroyed(Tile _tile, BoardState _boardState) => _boardState.ExtraCash += cashToAdd;
}

/// <summary>A box that every match beside it damages.</summary>
public class Box_TileArchetype : TileArchetype<Tile>
{
    protected override string GetTileCode(Tile _tile) =>
        ItemCode + (_tile.Health == 0 ? "1*" : _tile.Health.ToString(CultureInfo.InvariantCulture));

    protected override void OnTileMatchedAdjacent(Tile _tile, Tile _matchedTile, TileMatch _match, BoardState _boardState) =>
        _tile.Damage(1, _boardState);

    protected override int GetTileGoalDistance(Tile _tile, BoardState _boardState, int _currentRequiredCount) => _tile.Health;
}

/// <summary>A blocker that takes all chains connected with it along when it goes.</summary>
public class Chain_TileArchetype : TileArchetype<Tile>
{
    protected override void OnTileMatchedAdjacent(Tile _tile, Tile _matchedTile, TileMatch _match, BoardState _boardState) =>
        _tile.Damage(1, _boardState);

    // Each neighbour that goes takes its own along.
    protected override void OnTileDestroyed(Tile _tile, BoardState _boardState)
    {
        foreach (var step in DirectionUtils.DirectionVectors)
        {
            var position = _tile.Position + step;
            if (!_boardState.Positioning.IsInPlay(position)) continue;
            if (_boardState.Tiles[position] is { TileArchetype: Chain_TileArchetype } neighbour) neighbour.DestroyTile(_boardState);
        }
    }
}

/// <summary>A box that only matches of its own colour damage.</summary>
public sealed class ColouredBox_Tile : Tile
{
    public readonly TileColour BoxColour;

    /// <param name="_levelTile">Gives the colour and the health. Neither has a default.</param>
    public ColouredBox_Tile(ITileArchetype _archetype, Int2 _position, int _health, Int2 _size, Match3Level.LevelTile _levelTile)
        : base(_archetype, _position, _health, _size, _levelTile)
    {
        BoxColour = _levelTile.GetParameter<TileColour>(0);
        Health = _levelTile.GetParameter<int>(1);
    }
}

/// <summary>Coloured boxes: like plain ones, but only matches of their own colour count.</summary>
public class ColouredBox_TileArchetype : TileArchetype<ColouredBox_Tile>
{
    /// <summary>A coloured box counts once for each hit that it takes.</summary>
    public override bool GetGoalContribution(out int _contribution, out Type? _goalType, ref BaseFactory _factory,
        out ContributionType _contributionType, Match3Level _level, Match3Level.ILevelTileCell _tile)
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

public class ColouredBox_TileFactory : Standard_TileFactory
{
    public override Tile CreateTile(Int2 _position, BoardState _boardState, Match3Level.LevelTile _levelTile) =>
        new ColouredBox_Tile(TileArchetype, _position, StartingHealth, Size, _levelTile);
}

/// <summary>A source of collectables that never runs dry: every match beside it and every hit gives one.</summary>
public class FixedCollectable_TileArchetype : ReactingTileArchetype<Tile>
{
    /// <summary>What a level may expect of it at least.</summary>
    const int CollectablesExpected = 10;

    public override bool HasSharedGoalDistance => true;

    public override bool GetGoalContribution(out int _contribution, out Type? _goalType, ref BaseFactory _factory,
        out ContributionType _contributionType, Match3Level _level, Match3Level.ILevelTileCell _tile)
    {
        _contribution = CollectablesExpected;
        _goalType = typeof(CollectTiles_Goal);
        _contributionType = ContributionType.Infinite;
        return true;
    }

    protected override int GetTileGoalDistance(Tile _tile, BoardState _boardState, int _currentRequiredCount) => _currentRequiredCount;

    protected override void React(Tile _tile, BoardState _boardState)
    {
        if (_boardState.FiresEvents) EventManager.Fire(this, new TileCollectedEvent());
        _tile.RunAnimation(new(AnimationType.TileCollected, _tile), null, _boardState);
        _boardState.CollectGoalTile(_tile);
    }
}
