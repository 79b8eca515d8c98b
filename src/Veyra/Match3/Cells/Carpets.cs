using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>Carpet under a tile. Matches above it and bombs wear it away, unless an obstacle or a lock covers it.</summary>
public class Carpet_CellArchetype : CellArchetype<Cell>
{
    public override bool IsShielded(Cell cell, BoardState boardState)
    {
        var square = cell.Position.XY;
        return boardState.Tiles[square]?.TileArchetype.HasTag(TileTag.Obstacle) == true
            || boardState.Positioning.AnyCellHasTag(square, CellTag.Lock);
    }

    /// <summary>Carpets that hide something aren't a goal themselves.</summary>
    public override bool GetGoalContribution(out int contribution, out Type? goalType, ref BaseFactory factory,
        out ContributionType contributionType, Match3Level level, Match3Level.ILevelTileCell tile)
    {
        contributionType = ContributionType.Standard;
        goalType = typeof(CollectCells_Goal);
        bool coversHidden = Array.Exists(level.Cells, entry => entry.Cell?.cellArchetype is HiddenCollectable_CellArchetype);
        contribution = coversHidden ? 0 : ValidateFactory<Standard_CellFactory>(factory).StartingHealth;
        return contribution > 0;
    }

    /// <summary>Worn-out carpet is still written as one hit, with a star.</summary>
    protected override string GetCellCode(Cell cell) => cell.Health == 0 ? $"{ItemCode}1*" : $"{ItemCode}{cell.Health}";

    protected override void OnCellMatched(Cell cell, Tile? tile, TileMatch match, BoardState boardState) => cell.Damage(1, boardState);
}

/// <summary>Carpet that never wears out. Any match that touches it spreads it under the whole match, and every new piece counts.</summary>
public class SpreadableCarpet_CellArchetype : CellArchetype<Cell>
{
    /// <summary>Creates the new pieces of carpet.</summary>
    [Authored] internal CellFactory? spreadableCarpetFactory;

    /// <summary>
    /// All carpets of the kind together add one piece for every plain square without one, so only the level's first reports them.
    /// </summary>
    public override bool GetGoalContribution(out int contribution, out Type? goalType, ref BaseFactory factory,
        out ContributionType contributionType, Match3Level level, Match3Level.ILevelTileCell tile)
    {
        contributionType = ContributionType.Standard;
        goalType = typeof(CollectCells_Goal);
        contribution = 0;
        int first = Array.FindIndex(level.Cells, IsCarpet);
        if (first < 0 || tile is not Match3Level.LevelCell asked || asked.Position != level.Cells[first].Position) return false;
        foreach (var entry in level.Cells)
        {
            if (IsCarpet(entry)) contribution--;
            else if (entry.Cell is Standard_CellFactory { cellArchetype: { AllowTiles: true } kind }
                && kind.GetType() == typeof(Standard_CellArchetype))
                contribution++;
        }
        return contribution != 0;
    }

    protected override void OnCellSpawned(Cell cell, Tile? tile, BoardState boardState)
    {
        if (boardState.FirstTick) return;
        cell.RunAnimation(new(AnimationType.CellCollected, cell), null, boardState);
        boardState.CollectGoalCell(cell);
    }

    protected override void OnCellMatched(Cell cell, Tile? matched, TileMatch match, BoardState boardState)
    {
        if (spreadableCarpetFactory == null)
            throw new InvalidOperationException("spreadableCarpetFactory has not been set on SpreadableCarpet_CellArchetype");
        foreach (var tile in match.Tiles)
        {
            var place = new Int3(tile.Position, cell.Position.Z);
            if (boardState.Cells[place] is not null) continue;
            var laid = spreadableCarpetFactory.CreateCell(place, default);
            boardState.Cells[place] = laid;
            boardState.RegisterArchetypeOnBoard(laid.CellArchetype);
            laid.CellArchetype.OnSpawned(laid, boardState.Tiles[tile.Position], boardState);
        }
    }

    protected override void OnCellDamaged(Cell cell, Tile? tile, BoardState boardState) => cell.ResetHealth();

    /// <summary>The squares that still need carpet, whichever piece is asked.</summary>
    protected override IEnumerable<GoalDestroyInfo> GetCellGoalDestroyPositions(Cell cell, BoardState boardState)
    {
        for (int x = 0; x < boardState.Cells.Width; x++)
            for (int y = 0; y < boardState.Cells.Height; y++)
                if (NeedsCarpet(boardState.Cells.At(x, y))) yield return new GoalDestroyInfo(new Int2(x, y), 0);
    }

    /// <summary>
    /// The number of squares without carpet, for the board's first piece only. A distance per piece would grow with the carpet, and
    /// hints would avoid spreading it.
    /// </summary>
    protected override int GetCellGoalDistance(Cell asked, BoardState boardState)
    {
        if (Array.Find(boardState.Cells.Items, cell => ReferenceEquals(cell?.CellArchetype, this)) != asked) return 0;
        int missing = 0;
        for (int x = 0; x < boardState.Cells.Width; x++)
            for (int y = 0; y < boardState.Cells.Height; y++)
                if (NeedsCarpet(boardState.Cells.At(x, y))) missing++;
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
