namespace Veyra.Match3;

/// <summary>
/// A kind of cell that keeps its state in a record of its own class. It overrides only the hooks it needs; the others do nothing.
/// </summary>
public abstract class CellArchetype<CellType> : BaseCellArchetype where CellType : Cell
{
    public sealed override IEnumerable<GoalDestroyInfo> GetGoalDestroyPositions(Cell _cell, BoardState _boardState) =>
        GetCellGoalDestroyPositions((CellType)_cell, _boardState);

    public sealed override int GetGoalDistance(Cell _cell, BoardState _boardState) => GetCellGoalDistance((CellType)_cell, _boardState);

    public sealed override string GetItemCode(Cell _cell) => GetCellCode((CellType)_cell);

    public sealed override Int2 GetFallPosition(Cell _cell, BoardState _boardState) => GetCellFallPosition((CellType)_cell, _boardState);

    public sealed override void OnSpawned(Cell _cell, Tile? _tile, BoardState _boardState) =>
        OnCellSpawned((CellType)_cell, _tile, _boardState);

    public sealed override void OnFilled(Cell _cell, Tile? _tile, BoardState _boardState) =>
        OnCellFilled((CellType)_cell, _tile, _boardState);

    public sealed override void OnEmptied(Cell _cell, BoardState _boardState) => OnCellEmptied((CellType)_cell, _boardState);

    public sealed override void OnMatched(Cell _cell, Tile? _tile, TileMatch _match, BoardState _boardState) =>
        OnCellMatched((CellType)_cell, _tile, _match, _boardState);

    public sealed override void OnMatchedAdjacent(Cell _cell, Tile? _tile, BoardState _boardState) =>
        OnCellMatchedAdjacent((CellType)_cell, _tile, _boardState);

    public sealed override void OnDamaged(Cell _cell, Tile? _tile, BoardState _boardState) =>
        OnCellDamaged((CellType)_cell, _tile, _boardState);

    public sealed override void OnDestroyed(Cell _cell, Tile? _tile, BoardState _boardState) =>
        OnCellDestroyed((CellType)_cell, _tile, _boardState);

    public sealed override void OnStackedCellDestroyed(Cell _cell, Cell _stackedCell, Tile? _tile, BoardState _boardState) =>
        OnCellStackedCellDestroyed((CellType)_cell, _stackedCell, _tile, _boardState);

    public sealed override void OnTileDestroyed(Cell _cell, Tile? _tile, BoardState _boardState) =>
        OnCellTileDestroyed((CellType)_cell, _tile, _boardState);

    public sealed override void OnRestAfterMove(Cell _cell, BoardState _boardState) => OnCellRestAfterMove((CellType)_cell, _boardState);

    public sealed override void OnRestAfterMoveLate(Cell _cell, BoardState _boardState) =>
        OnCellRestAfterMoveLate((CellType)_cell, _boardState);

    public sealed override void OnRest(Cell _cell, BoardState _boardState) => OnCellRest((CellType)_cell, _boardState);

    public sealed override void OnTick(Cell _cell, BoardState _boardState) => OnCellTick((CellType)_cell, _boardState);

    public sealed override void OnTurn(Cell _cell, BoardState _boardState) => OnTurn((CellType)_cell, _boardState);

    public override void OnBoardTick(BoardState _boardState) { }

    public override void OnBoardRestAfterMove(BoardState _boardState) { }

    public override void OnBoardSpawned(BoardState _boardState) { }

    protected virtual IEnumerable<GoalDestroyInfo> GetCellGoalDestroyPositions(CellType _cell, BoardState _boardState) =>
        base.GetGoalDestroyPositions(_cell, _boardState);

    protected virtual int GetCellGoalDistance(CellType _cell, BoardState _boardState) => 1;

    protected virtual string GetCellCode(CellType _cell) => ItemCode;

    /// <summary>By default the next square in the direction of the cell's gravity.</summary>
    protected virtual Int2 GetCellFallPosition(CellType _cell, BoardState _boardState) =>
        _cell.Position.XY + DirectionUtils.GetDirectionVector(_cell.Gravity);

    protected virtual void OnCellSpawned(CellType _cell, Tile? _tile, BoardState _boardState) { }

    protected virtual void OnCellFilled(CellType _cell, Tile? _tile, BoardState _boardState) { }

    protected virtual void OnCellEmptied(CellType _cell, BoardState _boardState) { }

    protected virtual void OnCellMatched(CellType _cell, Tile? _tile, TileMatch _match, BoardState _boardState) { }

    protected virtual void OnCellMatchedAdjacent(CellType _cell, Tile? _tile, BoardState _boardState) { }

    protected virtual void OnCellDamaged(CellType _cell, Tile? _tile, BoardState _boardState) { }

    protected virtual void OnCellDestroyed(CellType _cell, Tile? _tile, BoardState _boardState) { }

    protected virtual void OnCellStackedCellDestroyed(CellType _cell, Cell _stackedCell, Tile? _tile, BoardState _boardState) { }

    protected virtual void OnCellTileDestroyed(CellType _cell, Tile? _tile, BoardState _boardState) { }

    protected virtual void OnCellRestAfterMove(CellType _cell, BoardState _boardState) { }

    protected virtual void OnCellRestAfterMoveLate(CellType _cell, BoardState _boardState) { }

    protected virtual void OnCellRest(CellType _cell, BoardState _boardState) { }

    protected virtual void OnCellTick(CellType _cell, BoardState _boardState) { }

    protected virtual void OnTurn(CellType _cell, BoardState _boardState) { }
}
