using System.Numerics;
using Larkspur.GameFramework;

namespace Veyra.Match3;

/// <summary>The view of a kind of cell with its own record. It overrides only the calls it needs; the others do nothing.</summary>
public abstract class CellViewArchetype<CellType, CellViewType>
    : BaseCellViewArchetype where CellType : Cell where CellViewType : CellViewData, new()
{
    public sealed override CellViewData CreateViewData() => new CellViewType();

    public sealed override Task RunAnimation(CellAnimationEvent _event, Cell _cell, CellViewData _viewData,
        BoardController _boardController, CancellationToken _cancel) =>
        RunCellAnimation(_event, (CellType)_cell, (CellViewType)_viewData, _boardController, _cancel);

    public sealed override void OnInit(Cell _cell, CellViewData _viewData, BoardController _boardController) =>
        OnCellViewInit((CellType)_cell, (CellViewType)_viewData, _boardController);

    public sealed override void OnCreated(Cell _cell, CellViewData _viewData, BoardController _boardController) =>
        OnCellCreated((CellType)_cell, (CellViewType)_viewData, _boardController);

    public sealed override void OnDestroyed(Cell _cell, CellViewData _viewData, BoardController _boardController) =>
        OnCellDestroyed((CellType)_cell, (CellViewType)_viewData, _boardController);

    public sealed override void OnTick(Cell _cell, CellViewData _viewData, BoardController _boardController) =>
        OnCellTick((CellType)_cell, (CellViewType)_viewData, _boardController);

    public sealed override void OnUpdate(Cell _cell, CellViewData _viewData, BoardController _boardController) =>
        OnCellUpdate((CellType)_cell, (CellViewType)_viewData, _boardController);

    public sealed override void OnDamaged(Cell _cell, CellViewData _viewData, BoardController _boardController) =>
        OnCellDamaged((CellType)_cell, (CellViewType)_viewData, _boardController);

    public sealed override void OnPositionDamaged(Cell _cell, CellViewData _viewData, BoardController _boardController) =>
        OnCellPositionDamaged((CellType)_cell, (CellViewType)_viewData, _boardController);

    public sealed override void OnTileMatched(Cell _cell, CellViewData _viewData, BoardController _boardController) =>
        OnCellTileMatched((CellType)_cell, (CellViewType)_viewData, _boardController);

    public virtual Task RunCellAnimation(CellAnimationEvent _event, CellType _cell, CellViewType _cellView,
        BoardController _boardController, CancellationToken _cancel) =>
        Task.CompletedTask;

    public virtual void OnCellViewInit(Cell _cell, CellViewData _cellView, BoardController _boardController) { }

    protected virtual void OnCellCreated(CellType _cell, CellViewType _cellView, BoardController _boardController) { }

    protected virtual void OnCellDestroyed(CellType _cell, CellViewType _cellView, BoardController _boardController) { }

    protected virtual void OnCellTick(CellType _cell, CellViewType _cellView, BoardController _boardController) { }

    protected virtual void OnCellUpdate(CellType _cell, CellViewType _cellView, BoardController _boardController) { }

    protected virtual void OnCellDamaged(CellType _cell, CellViewType _cellView, BoardController _boardController) { }

    protected virtual void OnCellPositionDamaged(CellType _cell, CellViewType _cellView, BoardController _boardController) { }

    protected virtual void OnCellTileMatched(CellType _cell, CellViewType _cellView, BoardController _boardController) { }

    /// <summary>Sends an icon from the cell to the first goal that counts it and isn't passed yet.</summary>
    /// <param name="_sprite">Shown where the kind of cell has no icon of its own.</param>
    /// <param name="_rotation">In degrees.</param>
    protected void SpawnGoalIconFlyout(Sprite? _sprite, Vector3 _position, float _rotation, CellType _cell, CellViewType _cellView,
        BoardController _boardController, CancellationToken _cancel)
    {
        if (_boardController.Goals.FindOpenTarget(goal => goal.GetTarget(_cell)) is not { } target) return;
        if (_cell.CellArchetype is BaseCellArchetype archetype) _sprite = RequireBoardUI().ViewLibrary.GetArchetypeIcon(archetype);
        Service.Get<Match3EffectsService>().SpawnGoalIconFlyout(
            _sprite, new(_position.X, _position.Y), Vector3.One, _rotation, target, _cancel).Forget();
    }
}

/// <summary>
/// The calls by which a board's presenter drives the view of a cell. Views derive from
/// <see cref="CellViewArchetype{CellType, CellViewType}"/>.
/// </summary>
public abstract class BaseCellViewArchetype : BaseViewArchetype
{
    /// <summary>A new record for one cell.</summary>
    public abstract CellViewData CreateViewData();

    /// <summary>Shows what the rules ask for. The board doesn't rest before the task ends.</summary>
    public abstract Task RunAnimation(CellAnimationEvent _event, Cell _cell, CellViewData _viewData, BoardController _boardController,
        CancellationToken _cancel);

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

public class CellViewData : BaseViewData;
