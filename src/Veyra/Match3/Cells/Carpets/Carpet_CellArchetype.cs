using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>Carpet under a tile. Matches above it and bombs wear it away, unless an obstacle or a lock covers it.</summary>
public class Carpet_CellArchetype : CellArchetype<Cell>
{
    public override bool IsShielded(Cell _cell, BoardState _boardState)
    {
        var square = _cell.Position.XY;
        return _boardState.Tiles[square]?.TileArchetype.HasTag(TileTag.Obstacle) == true || _boardState.Positioning.AnyCellHasTag(square, CellTag.Lock);
    }

    /// <summary>Carpets that cover something hidden are no goal themselves.</summary>
    public override bool GetGoalContribution(out int _contribution, out Type? _goalType, ref BaseFactory _factory, out ContributionType _contributionType,
        Match3Level _level, Match3Level.ILevelTileCell _tile)
    {
        _contributionType = ContributionType.Standard;
        _goalType = typeof(CollectCells_Goal);
        bool coversHidden = Array.Exists(_level.Cells, entry => entry.Cell?.cellArchetype is HiddenCollectable_CellArchetype);
        _contribution = coversHidden ? 0 : ValidateFactory<Standard_CellFactory>(_factory).StartingHealth;
        return _contribution > 0;
    }

    /// <summary>Worn out, it is still written as one hit, with a star.</summary>
    protected override string GetCellCode(Cell _cell) => _cell.Health == 0 ? $"{ItemCode}1*" : $"{ItemCode}{_cell.Health}";

    protected override void OnCellMatched(Cell _cell, Tile? _tile, TileMatch _match, BoardState _boardState) => _cell.Damage(1, _boardState);
}
