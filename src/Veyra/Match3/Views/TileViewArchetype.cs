namespace Veyra.Match3;

/// <summary>The view of a kind of tile, with its own view data. Override only the methods you need; the others do nothing.</summary>
public abstract class TileViewArchetype<TileType, TileViewType>
    : BaseTileViewArchetype where TileType : Tile where TileViewType : TileViewData, new()
{
    public sealed override TileViewData CreateViewData() => new TileViewType();

    public sealed override Task RunAnimation(TileAnimationEvent e, Tile tile, TileViewData viewData,
        BoardController boardController, CancellationToken cancel) =>
        RunTileAnimation(e, (TileType)tile, (TileViewType)viewData, boardController, cancel);

    public override void OnInit(Tile tile, TileViewData viewData, BoardController boardController) =>
        OnTileViewInit((TileType)tile, (TileViewType)viewData, boardController);

    public sealed override void OnCreated(Tile tile, TileViewData viewData, BoardController boardController) =>
        OnTileCreated((TileType)tile, (TileViewType)viewData, boardController);

    public sealed override void OnDestroyed(Tile tile, TileViewData viewData, BoardController boardController) =>
        OnTileDestroyed((TileType)tile, (TileViewType)viewData, boardController);

    public sealed override void OnDamaged(Tile tile, TileViewData viewData, BoardController boardController) =>
        OnTileDamaged((TileType)tile, (TileViewType)viewData, boardController);

    public sealed override void OnTick(Tile tile, TileViewData viewData, BoardController boardController) =>
        OnTileTick((TileType)tile, (TileViewType)viewData, boardController);

    public sealed override void OnUpdate(Tile tile, TileViewData viewData, BoardController boardController) =>
        OnTileUpdate((TileType)tile, (TileViewType)viewData, boardController);

    public sealed override void OnSwapped(Tile tile, Int2 swapPosition, TileViewData viewData, BoardController boardController) =>
        OnTileSwapped((TileType)tile, swapPosition, (TileViewType)viewData, boardController);

    public sealed override void OnShuffled(Tile tile, TileViewData viewData, BoardController boardController) =>
        OnTileShuffled((TileType)tile, (TileViewType)viewData, boardController);

    public override void OnHint(Tile tile, TileViewData viewData, Int2 hintMovePosition, BoardController boardController,
        AnimationSettings settings) =>
        OnTileHint((TileType)tile, (TileViewType)viewData, hintMovePosition, boardController, settings);

    public override void OnHintGroup(Tile tile, StandardColour_TileViewData viewData, AnimationSettings settings) =>
        OnTileHintGroup((TileType)tile, viewData, settings);

    /// <summary>Whether an animation means that the tile now counts for a goal, and so flies there instead of vanishing.</summary>
    protected static bool IsCollected(TileAnimationEvent e, TileType tile) => e.Type switch
    {
        AnimationType.TileCollected => true,
        AnimationType.TileMatched or AnimationType.TileDestroyed =>
            tile.TileArchetype.CollectGoalWhenRemoved || tile.TileArchetype.CollectGoalWhenDamaged,
        _ => false,
    };

    protected virtual Task RunTileAnimation(TileAnimationEvent e, TileType tile, TileViewType tileView,
        BoardController boardController, CancellationToken cancel) =>
        Task.CompletedTask;

    protected virtual void OnTileViewInit(TileType tile, TileViewType tileView, BoardController boardController) { }

    protected virtual void OnTileCreated(TileType tile, TileViewType tileView, BoardController boardController) { }

    protected virtual void OnTileDestroyed(TileType tile, TileViewType tileView, BoardController boardController)
    {
        if (tile.State != TileState.Matched) tile.State = TileState.Destroyed;
    }

    protected virtual void OnTileDamaged(TileType tile, TileViewType tileView, BoardController boardController) { }

    protected virtual void OnTileTick(TileType tile, TileViewType tileView, BoardController boardController) { }

    protected virtual void OnTileUpdate(TileType tile, TileViewType tileView, BoardController boardController) { }

    protected virtual void OnTileSwapped(TileType tile, Int2 swapPosition, TileViewType tileView, BoardController boardController) { }

    public virtual void OnTileShuffled(TileType tile, TileViewType tileView, BoardController boardController) { }

    public virtual void OnTileHint(TileType tile, TileViewType tileView, Int2 hintMovePosition, BoardController boardController,
        AnimationSettings settings) { }

    public virtual void OnTileHintGroup(TileType tile, StandardColour_TileViewData tileView, AnimationSettings settings) { }
}

/// <summary>
/// The methods through which a board's presenter drives a tile's view. Views derive from
/// <see cref="TileViewArchetype{TileType, TileViewType}"/>.
/// </summary>
public abstract class BaseTileViewArchetype : BaseViewArchetype
{
    /// <summary>Creates the view data for one tile.</summary>
    public abstract TileViewData CreateViewData();

    /// <summary>Shows a requested animation. The board doesn't come to rest before the task completes.</summary>
    public abstract Task RunAnimation(TileAnimationEvent e, Tile tile, TileViewData viewData, BoardController boardController,
        CancellationToken cancel);

    /// <summary>Called once per board, before the first tile of the kind is created.</summary>
    public abstract void OnInit(Tile tile, TileViewData viewData, BoardController boardController);

    public abstract void OnCreated(Tile tile, TileViewData viewData, BoardController boardController);

    public abstract void OnDestroyed(Tile tile, TileViewData viewData, BoardController boardController);

    public abstract void OnDamaged(Tile tile, TileViewData viewData, BoardController boardController);

    /// <summary>Called after each tick of the board.</summary>
    public abstract void OnTick(Tile tile, TileViewData viewData, BoardController boardController);

    /// <summary>Called every frame.</summary>
    public abstract void OnUpdate(Tile tile, TileViewData viewData, BoardController boardController);

    /// <summary>The tile moves to another square in a swap, or back if the swap is rejected.</summary>
    public abstract void OnSwapped(Tile tile, Int2 swapPosition, TileViewData viewData, BoardController boardController);

    public abstract void OnShuffled(Tile tile, TileViewData viewData, BoardController boardController);

    /// <param name="hintMovePosition">Where the tile should go; its own square when it should be tapped.</param>
    public abstract void OnHint(Tile tile, TileViewData viewData, Int2 hintMovePosition, BoardController boardController,
        AnimationSettings settings);

    /// <summary>The tile is part of the match that a hint would make.</summary>
    public abstract void OnHintGroup(Tile tile, StandardColour_TileViewData viewData, AnimationSettings settings);
}

public class TileViewData : BaseViewData;
