namespace Veyra.Match3;

/// <summary>
/// Base class of cell kinds that keep their state in a class of their own. Override only the hooks you need; the others do nothing.
/// </summary>
public abstract class CellArchetype<CellType> : BaseCellArchetype where CellType : Cell
{
    public sealed override IEnumerable<GoalDestroyInfo> GetGoalDestroyPositions(Cell cell, BoardState boardState) =>
        GetCellGoalDestroyPositions((CellType)cell, boardState);

    public sealed override int GetGoalDistance(Cell cell, BoardState boardState) => GetCellGoalDistance((CellType)cell, boardState);

    public sealed override string GetItemCode(Cell cell) => GetCellCode((CellType)cell);

    public sealed override Int2 GetFallPosition(Cell cell, BoardState boardState) => GetCellFallPosition((CellType)cell, boardState);

    public sealed override void OnSpawned(Cell cell, Tile? tile, BoardState boardState) => OnCellSpawned((CellType)cell, tile, boardState);

    public sealed override void OnFilled(Cell cell, Tile? tile, BoardState boardState) => OnCellFilled((CellType)cell, tile, boardState);

    public sealed override void OnEmptied(Cell cell, BoardState boardState) => OnCellEmptied((CellType)cell, boardState);

    public sealed override void OnMatched(Cell cell, Tile? tile, TileMatch match, BoardState boardState) =>
        OnCellMatched((CellType)cell, tile, match, boardState);

    public sealed override void OnMatchedAdjacent(Cell cell, Tile? tile, BoardState boardState) =>
        OnCellMatchedAdjacent((CellType)cell, tile, boardState);

    public sealed override void OnDamaged(Cell cell, Tile? tile, BoardState boardState) => OnCellDamaged((CellType)cell, tile, boardState);

    public sealed override void OnDestroyed(Cell cell, Tile? tile, BoardState boardState) =>
        OnCellDestroyed((CellType)cell, tile, boardState);

    public sealed override void OnStackedCellDestroyed(Cell cell, Cell stackedCell, Tile? tile, BoardState boardState) =>
        OnCellStackedCellDestroyed((CellType)cell, stackedCell, tile, boardState);

    public sealed override void OnTileDestroyed(Cell cell, Tile? tile, BoardState boardState) =>
        OnCellTileDestroyed((CellType)cell, tile, boardState);

    public sealed override void OnRestAfterMove(Cell cell, BoardState boardState) => OnCellRestAfterMove((CellType)cell, boardState);

    public sealed override void OnRestAfterMoveLate(Cell cell, BoardState boardState) =>
        OnCellRestAfterMoveLate((CellType)cell, boardState);

    public sealed override void OnRest(Cell cell, BoardState boardState) => OnCellRest((CellType)cell, boardState);

    public sealed override void OnTick(Cell cell, BoardState boardState) => OnCellTick((CellType)cell, boardState);

    public sealed override void OnTurn(Cell cell, BoardState boardState) => OnTurn((CellType)cell, boardState);

    public override void OnBoardTick(BoardState boardState) { }

    public override void OnBoardRestAfterMove(BoardState boardState) { }

    public override void OnBoardSpawned(BoardState boardState) { }

    protected virtual IEnumerable<GoalDestroyInfo> GetCellGoalDestroyPositions(CellType cell, BoardState boardState) =>
        base.GetGoalDestroyPositions(cell, boardState);

    protected virtual int GetCellGoalDistance(CellType cell, BoardState boardState) => 1;

    protected virtual string GetCellCode(CellType cell) => ItemCode;

    /// <summary>By default the next square in the direction of the cell's gravity.</summary>
    protected virtual Int2 GetCellFallPosition(CellType cell, BoardState boardState) =>
        cell.Position.XY + DirectionUtils.GetDirectionVector(cell.Gravity);

    protected virtual void OnCellSpawned(CellType cell, Tile? tile, BoardState boardState) { }

    protected virtual void OnCellFilled(CellType cell, Tile? tile, BoardState boardState) { }

    protected virtual void OnCellEmptied(CellType cell, BoardState boardState) { }

    protected virtual void OnCellMatched(CellType cell, Tile? tile, TileMatch match, BoardState boardState) { }

    protected virtual void OnCellMatchedAdjacent(CellType cell, Tile? tile, BoardState boardState) { }

    protected virtual void OnCellDamaged(CellType cell, Tile? tile, BoardState boardState) { }

    protected virtual void OnCellDestroyed(CellType cell, Tile? tile, BoardState boardState) { }

    protected virtual void OnCellStackedCellDestroyed(CellType cell, Cell stackedCell, Tile? tile, BoardState boardState) { }

    protected virtual void OnCellTileDestroyed(CellType cell, Tile? tile, BoardState boardState) { }

    protected virtual void OnCellRestAfterMove(CellType cell, BoardState boardState) { }

    protected virtual void OnCellRestAfterMoveLate(CellType cell, BoardState boardState) { }

    protected virtual void OnCellRest(CellType cell, BoardState boardState) { }

    protected virtual void OnCellTick(CellType cell, BoardState boardState) { }

    protected virtual void OnTurn(CellType cell, BoardState boardState) { }
}
