namespace Veyra.Match3;

/// <summary>The calls by which a board's presenter drives the view of a cell. Views derive from <see cref="CellViewArchetype{CellType, CellViewType}"/>.</summary>
public abstract class BaseCellViewArchetype : BaseViewArchetype
{
    /// <summary>A new record for one cell.</summary>
    public abstract CellViewData CreateViewData();

    /// <summary>Shows what the rules ask for. The board doesn't rest before the task ends.</summary>
    public abstract Task RunAnimation(CellAnimationEvent _event, Cell _cell, CellViewData _viewData, BoardController _boardController, CancellationToken _cancel);

    /// <summary>Once for each board, before the first cell of the kind is created.</summary>
    public abstract void OnInit(Cell _cell, CellViewData _viewData, BoardController _boardController);

    public abstract void OnCreated(Cell _cell, CellViewData _viewData, BoardController _boardController);

    public abstract void OnDestroyed(Cell _cell, CellViewData _viewData, BoardController _boardController);

    /// <summary>After each tick of the board.</summary>
    public abstract void OnTick(Cell _cell, CellViewData _viewData, BoardController _boardController);

    /// <summary>Once a frame.</summary>
    public abstract void OnUpdate(Cell _cell, CellViewData _viewData, BoardController _boardController);

    public abstract void OnDamaged(Cell _cell, CellViewData _viewData, BoardController _boardController);

    /// <summary>Something hit the cell's square.</summary>
    public abstract void OnPositionDamaged(Cell _cell, CellViewData _viewData, BoardController _boardController);

    /// <summary>The tile on the cell's square was matched.</summary>
    public abstract void OnTileMatched(Cell _cell, CellViewData _viewData, BoardController _boardController);
}
