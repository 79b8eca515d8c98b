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

    public override bool GetGoalContribution(out int contribution, out Type? goalType, ref BaseFactory factory,
        out ContributionType contributionType, Match3Level level, Match3Level.ILevelTileCell tile)
    {
        contribution = 1;
        goalType = typeof(CollectColourTiles_Goal);
        contributionType = ContributionType.Standard;
        return true;
    }

    /// <summary>The colour's first letter, except "pr" for purple, because pink has "p".</summary>
    protected override string GetTileCode(T tile)
    {
        string code = tile.Colour == TileColour.Purple ? "pr" : tile.Colour.ToString()[..1].ToLowerInvariant();
        return tile.State is TileState.Matched or TileState.Destroyed ? code + "*" : code;
    }

    protected override void OnTileMatched(T tile, TileMatch match, BoardState boardState)
    {
        if (!match.MatchWillSpawnBooster || tile.Position != match.CreateNewTilePosition) return;
        var (bombFactory, createdEvent) = ChooseBomb(match);
        if (boardState.FiresEvents) EventManager.Fire(createdEvent, this);
        if (bombFactory == null) return;
        boardState.Spawning.SpawnTile(bombFactory.CreateTile(tile.Position, boardState, default));
        if (boardState.FiresEvents) EventManager.Fire("BombCreated", this);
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
public class StandardColour_Tile(ITileArchetype archetype, Int2 position, int health, TileColour colour, Match3Level.LevelTile entry)
    : Tile(archetype, position, health, Int2.One, entry), IMatchableTile, ISelectableTile
{
    TileColour colour = colour;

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

    public void OnTileSelected(bool selectionOn, BaseViewData viewData) => viewData.ShowSelected(selectionOn);

    public override string ToString() => $"{base.ToString()} ({Colour})";
}

/// <summary>The coloured gems.</summary>
public class StandardColour_TileArchetype : StandardColour_Base_TileArchetype<StandardColour_Tile>;
