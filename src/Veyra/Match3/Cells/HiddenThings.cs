using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>A hidden collectable that turns the gems above it into bombs when it is found, and sets them off.</summary>
public class HiddenBonus_CellArchetype : HiddenCollectable_CellArchetype
{
    /// <summary>The tiles to choose from at random.</summary>
    [Authored] internal List<TileFactory> spawnBombs = [];

    protected override void OnCellDestroyed(Cell cell, Tile? tile, BoardState boardState)
    {
        if (spawnBombs.Count == 0)
        {
            EngineLog.Error($"{Name} has no tiles to spawn: write some under \"spawnBombs\".", this);
            return;
        }
        // A bomb may already change the squares that come after it.
        foreach (var position in CoveredPositions(cell))
            if (MayTurnIntoBomb(position, boardState)) SpawnBomb(position, boardState);
    }

    static bool MayTurnIntoBomb(Int2 position, BoardState boardState) => boardState.Tiles[position] is not { } tile
        || (tile is StandardColour_Tile && !boardState.TileRequired(tile));

    void SpawnBomb(Int2 position, BoardState boardState)
    {
        boardState.Tiles[position]?.Remove();
        var bomb = spawnBombs[boardState.Random.Index(spawnBombs.Count)].CreateTile(position, boardState, default);
        bomb.Frozen = true;
        boardState.Tiles[position] = bomb;
        boardState.RegisterArchetypeOnBoard(bomb.TileArchetype);
        bomb.Damage(1, boardState);
    }
}

/// <summary>Something hidden under carpet, on one or more squares. It is found when all the carpet over it is gone.</summary>
public class HiddenCollectable_CellArchetype : CellArchetype<Cell>
{
    public override bool GetGoalContribution(out int contribution, out Type? goalType, ref BaseFactory factory,
        out ContributionType contributionType, Match3Level level, Match3Level.ILevelTileCell tile)
    {
        contributionType = ContributionType.Standard;
        goalType = typeof(CollectCells_Goal);
        contribution = 1;
        return true;
    }

    protected static IEnumerable<Int2> CoveredPositions(Cell cell) => PositionUtilities.GetCoveredSquares(cell.Position.XY, cell.Size);

    protected override string GetCellCode(Cell cell) => $"{ItemCode}{cell.Size.X}x{cell.Size.Y}";

    protected override IEnumerable<GoalDestroyInfo> GetCellGoalDestroyPositions(Cell cell, BoardState boardState)
    {
        foreach (var position in CoveredPositions(cell))
            if (CarpetOn(position, boardState) is not null) yield return new GoalDestroyInfo(position, 0);
    }

    protected override int GetCellGoalDistance(Cell cell, BoardState boardState)
    {
        int distance = 0;
        foreach (var position in CoveredPositions(cell)) distance += CarpetOn(position, boardState)?.Health ?? 0;
        return distance;
    }

    protected override void OnCellMatched(Cell cell, Tile? tile, TileMatch match, BoardState boardState) => CheckRevealed(cell, boardState);

    protected override void OnCellStackedCellDestroyed(Cell cell, Cell stackedCell, Tile? tile, BoardState boardState) =>
        CheckRevealed(cell, boardState);

    protected override void OnCellRestAfterMove(Cell cell, BoardState boardState) => CheckRevealed(cell, boardState);

    static void CheckRevealed(Cell cell, BoardState boardState)
    {
        if (cell.State == CellState.Destroyed) return;
        foreach (var position in CoveredPositions(cell))
            if (CarpetOn(position, boardState) is not null) return;
        cell.DestroyCell(boardState);
    }

    static Cell? CarpetOn(Int2 position, BoardState boardState) =>
        boardState.Positioning.AnyCellHasTag(position, CellTag.Carpet, out var carpet) && carpet!.State != CellState.Destroyed
            ? carpet
            : null;
}
