using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>Carpet under a tile. Matches above it and bombs wear it away, unless an obstacle or a lock covers it.</summary>
public class Carpet_CellArchetype : CellArchetype<Cell>
{
    public override bool IsShielded(Cell _cell, BoardState _boardState)
    {
        var square = _cell.Position.XY;
        return _boardState.Tiles[square]?.TileArchetype.HasTag(TileTag.Obstacle) == true
            || _boardState.Positioning.AnyCellHasTag(square, CellTag.Lock);
    }

    /// <summary>Carpets that cover something hidden are no goal themselves.</summary>
    public override bool GetGoalContribution(out int _contribution, out Type? _goalType, ref BaseFactory _factory,
        out ContributionType _contributionType, Match3Level _level, Match3Level.ILevelTileCell _tile)
    {
        _contributionType = ContributionType.Standard;
        _goalType = typeof(CollectCells_Goal);
        bool coversHidden = Array.Exists(_level.Cells, entry => entry.Cell?.cellArchetype is HiddenCollectable_CellArchetype);
        _contribution = coversHidden ? 0 : ValidateFactory<Standard_CellFactory>(_factory).StartingHealth;
        return _contribution > 0;
    }

    /// <summary>Worn out, it is still written as one hit, with a star.</summary>
    protected override string GetCellCode(Cell _cell) => _cell.Health == 0 ? $"{ItemCode}1*" : $"{ItemCode}{_cell.Health}";

    protected override void OnCellMatched(Cell _cell, Tile? _tile, TileMatch _match, BoardState _boardState) =>
        _cell.Damage(1, _boardState);
}

/// <summary>Carpet that never wears out. Each match that touches it carpets the whole match, and every new piece counts.</summary>
public class SpreadableCarpet_CellArchetype : CellArchetype<Cell>
{
    /// <summary>Makes the carpet that is laid.</summary>
    [Authored] internal CellFactory? spreadableCarpetFactory;

    /// <summary>
    /// All carpets of the kind together bring a piece for every plain square without one, so only the level's first answers.
    /// </summary>
    public override bool GetGoalContribution(out int _contribution, out Type? _goalType, ref BaseFactory _factory,
        out ContributionType _contributionType, Match3Level _level, Match3Level.ILevelTileCell _tile)
    {
        _contributionType = ContributionType.Standard;
        _goalType = typeof(CollectCells_Goal);
        _contribution = 0;
        int first = Array.FindIndex(_level.Cells, IsCarpet);
        if (first < 0 || _tile is not Match3Level.LevelCell asked || asked.Position != _level.Cells[first].Position) return false;
        foreach (var entry in _level.Cells)
        {
            if (IsCarpet(entry)) _contribution--;
            else if (entry.Cell is Standard_CellFactory { cellArchetype: { AllowTiles: true } kind }
                && kind.GetType() == typeof(Standard_CellArchetype))
                _contribution++;
        }
        return _contribution != 0;
    }

    protected override void OnCellSpawned(Cell _cell, Tile? _tile, BoardState _boardState)
    {
        if (_boardState.FirstTick) return;
        _cell.RunAnimation(new(AnimationType.CellCollected, _cell), null, _boardState);
        _boardState.CollectGoalCell(_cell);
    }

    protected override void OnCellMatched(Cell _cell, Tile? _tile, TileMatch _match, BoardState _boardState)
    {
        if (spreadableCarpetFactory == null)
            throw new InvalidOperationException("spreadableCarpetFactory has not been set on SpreadableCarpet_CellArchetype");
        foreach (var tile in _match.Tiles)
        {
            var place = new Int3(tile.Position, _cell.Position.Z);
            if (_boardState.Cells[place] is not null) continue;
            var laid = spreadableCarpetFactory.CreateCell(place, default);
            _boardState.Cells[place] = laid;
            _boardState.RegisterArchetypeOnBoard(laid.CellArchetype);
            laid.CellArchetype.OnSpawned(laid, _boardState.Tiles[tile.Position], _boardState);
        }
    }

    protected override void OnCellDamaged(Cell _cell, Tile? _tile, BoardState _boardState) => _cell.ResetHealth();

    /// <summary>The squares that still need carpet, whichever piece is asked.</summary>
    protected override IEnumerable<GoalDestroyInfo> GetCellGoalDestroyPositions(Cell _cell, BoardState _boardState)
    {
        for (int x = 0; x < _boardState.Cells.Width; x++)
            for (int y = 0; y < _boardState.Cells.Height; y++)
                if (NeedsCarpet(_boardState.Cells.At(x, y))) yield return new GoalDestroyInfo(new Int2(x, y), 0);
    }

    /// <summary>
    /// The squares still without carpet, told by the board's first piece for all. One for each piece would grow with the
    /// carpet, and hints would keep it from spreading.
    /// </summary>
    protected override int GetCellGoalDistance(Cell _cell, BoardState _boardState)
    {
        if (Array.Find(_boardState.Cells.Items, cell => ReferenceEquals(cell?.CellArchetype, this)) != _cell) return 0;
        int missing = 0;
        for (int x = 0; x < _boardState.Cells.Width; x++)
            for (int y = 0; y < _boardState.Cells.Height; y++)
                if (NeedsCarpet(_boardState.Cells.At(x, y))) missing++;
        return missing;
    }

    bool NeedsCarpet(ReadOnlySpan<Cell?> square)
    {
        bool holdsTiles = false;
        foreach (var cell in square)
        {
            if (cell is null) continue;
            if (ReferenceEquals(cell.CellArchetype, this)) return false;
            holdsTiles |= cell.CellArchetype.AllowTiles;
        }
        return holdsTiles;
    }

    bool IsCarpet(Match3Level.LevelCell entry) =>
        entry.Cell is Standard_CellFactory { cellArchetype: { } kind } && kind.GetType() == GetType();
}
