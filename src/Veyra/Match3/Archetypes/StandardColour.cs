using Larkspur.Events;
using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>Kinds of coloured tiles. A match of more than three leaves a bomb behind whose kind depends on the match's shape.</summary>
public abstract class StandardColour_Base_TileArchetype<T> : TileArchetype<T> where T : StandardColour_Tile
{
    [Authored] internal TileFactory? homingBombFactory;
    [Authored] internal TileFactory? largeBombFactory;
    [Authored] internal TileFactory? verticalRowBombFactory;
    [Authored] internal TileFactory? horizontalRowBombFactory;
    [Authored] internal TileFactory? rainbowBombFactory;

    public override bool GetGoalContribution(out int _contribution, out Type? _goalType, ref BaseFactory _factory,
        out ContributionType _contributionType, Match3Level _level, Match3Level.ILevelTileCell _tile)
    {
        _contribution = 1;
        _goalType = typeof(CollectColourTiles_Goal);
        _contributionType = ContributionType.Standard;
        return true;
    }

    /// <summary>The colour's first letter, or "pr" for purple, which shares its own with pink.</summary>
    protected override string GetTileCode(T _tile)
    {
        string code = _tile.Colour == TileColour.Purple ? "pr" : _tile.Colour.ToString()[..1].ToLowerInvariant();
        return _tile.State is TileState.Matched or TileState.Destroyed ? code + "*" : code;
    }

    protected override void OnTileMatched(T _tile, TileMatch _match, BoardState _boardState)
    {
        if (!_match.MatchWillSpawnBooster || _tile.Position != _match.CreateNewTilePosition) return;
        var (bombFactory, createdEvent) = ChooseBomb(_match);
        if (_boardState.FiresEvents) EventManager.Fire(createdEvent, this);
        if (bombFactory == null) return;
        _boardState.Spawning.SpawnTile(bombFactory.CreateTile(_tile.Position, _boardState, default));
        if (_boardState.FiresEvents) EventManager.Fire("BombCreated", this);
    }

    (TileFactory? Factory, string CreatedEvent) ChooseBomb(TileMatch match)
    {
        int longestRow = match.LargestRowLength;
        if (match.MatchType == TileMatchType.Box) return longestRow >= 4 ? Large() : Homing();
        if (longestRow >= 5) return (rainbowBombFactory, "RainbowBombCreated");
        return match.MatchType switch
        {
            TileMatchType.VerticalRow => (horizontalRowBombFactory, "HorizontalRowBombCreated"),
            TileMatchType.HorizontalRow => (verticalRowBombFactory, "VerticalRowBombCreated"),
            _ when longestRow != 4 && match.Rows?.Count(row => row.Length >= 3) == 1 => Homing(),
            _ => Large(),
        };

        (TileFactory?, string) Large() => (largeBombFactory, "LargeBombCreated");

        (TileFactory?, string) Homing() => (homingBombFactory, "HomingBombCreated");
    }
}

/// <summary>A coloured gem: the piece that players match.</summary>
public class StandardColour_Tile(ITileArchetype _archetype, Int2 _position, int _health, TileColour _colour, Match3Level.LevelTile _entry)
    : Tile(_archetype, _position, _health, Int2.One, _entry), IMatchableTile, ISelectableTile
{
    TileColour colour = _colour;

    public TileColour Colour
    {
        get => colour;
        set
        {
            colour = value;
            NoteChange();
        }
    }

    public override int LayoutHash => base.LayoutHash * 31 + (int)Colour;

    public void OnTileSelected(bool _selectionOn, BaseViewData _viewData) => _viewData.ShowSelected(_selectionOn);

    public override string ToString() => $"{base.ToString()} ({Colour})";
}

/// <summary>The coloured gems.</summary>
public class StandardColour_TileArchetype : StandardColour_Base_TileArchetype<StandardColour_Tile>;
