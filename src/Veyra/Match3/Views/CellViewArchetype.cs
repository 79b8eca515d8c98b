using System.Numerics;
using Larkspur.GameFramework;

namespace Veyra.Match3;

/// <summary>The view of a kind of cell, with its own view data. Override only the methods you need; the others do nothing.</summary>
public abstract class CellViewArchetype<CellType, CellViewType>
    : BaseCellViewArchetype where CellType : Cell where CellViewType : CellViewData, new()
{
    public sealed override CellViewData CreateViewData() => new CellViewType();

    public sealed override Task RunAnimation(CellAnimationEvent e, Cell cell, CellViewData viewData,
        BoardController boardController, CancellationToken cancel) =>
        RunCellAnimation(e, (CellType)cell, (CellViewType)viewData, boardController, cancel);

    public sealed override void OnInit(Cell cell, CellViewData viewData, BoardController boardController) =>
        OnCellViewInit((CellType)cell, (CellViewType)viewData, boardController);

    public sealed override void OnCreated(Cell cell, CellViewData viewData, BoardController boardController) =>
        OnCellCreated((CellType)cell, (CellViewType)viewData, boardController);

    public sealed override void OnDestroyed(Cell cell, CellViewData viewData, BoardController boardController) =>
        OnCellDestroyed((CellType)cell, (CellViewType)viewData, boardController);

    public sealed override void OnTick(Cell cell, CellViewData viewData, BoardController boardController) =>
        OnCellTick((CellType)cell, (CellViewType)viewData, boardController);

    public sealed override void OnUpdate(Cell cell, CellViewData viewData, BoardController boardController) =>
        OnCellUpdate((CellType)cell, (CellViewType)viewData, boardController);

    public sealed override void OnDamaged(Cell cell, CellViewData viewData, BoardController boardController) =>
        OnCellDamaged((CellType)cell, (CellViewType)viewData, boardController);

    public sealed override void OnPositionDamaged(Cell cell, CellViewData viewData, BoardController boardController) =>
        OnCellPositionDamaged((CellType)cell, (CellViewType)viewData, boardController);

    public sealed override void OnTileMatched(Cell cell, CellViewData viewData, BoardController boardController) =>
        OnCellTileMatched((CellType)cell, (CellViewType)viewData, boardController);

    public virtual Task RunCellAnimation(CellAnimationEvent e, CellType cell, CellViewType cellView,
        BoardController boardController, CancellationToken cancel) =>
        Task.CompletedTask;

    public virtual void OnCellViewInit(Cell cell, CellViewData cellView, BoardController boardController) { }

    protected virtual void OnCellCreated(CellType cell, CellViewType cellView, BoardController boardController) { }

    protected virtual void OnCellDestroyed(CellType cell, CellViewType cellView, BoardController boardController) { }

    protected virtual void OnCellTick(CellType cell, CellViewType cellView, BoardController boardController) { }

    protected virtual void OnCellUpdate(CellType cell, CellViewType cellView, BoardController boardController) { }

    protected virtual void OnCellDamaged(CellType cell, CellViewType cellView, BoardController boardController) { }

    protected virtual void OnCellPositionDamaged(CellType cell, CellViewType cellView, BoardController boardController) { }

    protected virtual void OnCellTileMatched(CellType cell, CellViewType cellView, BoardController boardController) { }

    /// <summary>Sends an icon flying from the cell to the first goal that counts it and hasn't exceeded its target.</summary>
    /// <param name="sprite">Used if the kind of cell has no icon of its own.</param>
    /// <param name="rotation">In degrees.</param>
    protected void SpawnGoalIconFlyout(Sprite? sprite, Vector3 position, float rotation, CellType cell, CellViewType cellView,
        BoardController boardController, CancellationToken cancel)
    {
        if (boardController.Goals.FindOpenTarget(goal => goal.GetTarget(cell)) is not { } target) return;
        if (cell.CellArchetype is BaseCellArchetype archetype) sprite = RequireBoardUI().ViewLibrary.GetArchetypeIcon(archetype);
        Service.Get<Match3EffectsService>().SpawnGoalIconFlyout(
            sprite, new(position.X, position.Y), Vector3.One, rotation, target, cancel).Forget();
    }
}

/// <summary>
/// The methods through which a board's presenter drives a cell's view. Views derive from
/// <see cref="CellViewArchetype{CellType, CellViewType}"/>.
/// </summary>
public abstract class BaseCellViewArchetype : BaseViewArchetype
{
    /// <summary>Creates the view data for one cell.</summary>
    public abstract CellViewData CreateViewData();

    /// <summary>Shows a requested animation. The board doesn't come to rest before the task completes.</summary>
    public abstract Task RunAnimation(CellAnimationEvent e, Cell cell, CellViewData viewData, BoardController boardController,
        CancellationToken cancel);

    /// <summary>Called once per board, before the first cell of the kind is created.</summary>
    public abstract void OnInit(Cell cell, CellViewData viewData, BoardController boardController);

    public abstract void OnCreated(Cell cell, CellViewData viewData, BoardController boardController);

    public abstract void OnDestroyed(Cell cell, CellViewData viewData, BoardController boardController);

    /// <summary>Called after each tick of the board.</summary>
    public abstract void OnTick(Cell cell, CellViewData viewData, BoardController boardController);

    /// <summary>Called every frame.</summary>
    public abstract void OnUpdate(Cell cell, CellViewData viewData, BoardController boardController);

    public abstract void OnDamaged(Cell cell, CellViewData viewData, BoardController boardController);

    /// <summary>Something hit the cell's square.</summary>
    public abstract void OnPositionDamaged(Cell cell, CellViewData viewData, BoardController boardController);

    /// <summary>The tile on the cell's square was matched.</summary>
    public abstract void OnTileMatched(Cell cell, CellViewData viewData, BoardController boardController);
}

public class CellViewData : BaseViewData;
