namespace Veyra.Match3;

/// <summary>The view of a kind of tile with its own record. It overrides only the calls it needs; the others do nothing.</summary>
public abstract class TileViewArchetype<TileType, TileViewType>
    : BaseTileViewArchetype where TileType : Tile where TileViewType : TileViewData, new()
{
    public sealed override TileViewData CreateViewData() => new TileViewType();

    public sealed override Task RunAnimation(TileAnimationEvent _event, Tile _tile, TileViewData _viewData,
        BoardController _boardController, CancellationToken _cancel) =>
        RunTileAnimation(_event, (TileType)_tile, (TileViewType)_viewData, _boardController, _cancel);

    public override void OnInit(Tile _tile, TileViewData _viewData, BoardController _boardController) =>
        OnTileViewInit((TileType)_tile, (TileViewType)_viewData, _boardController);

    public sealed override void OnCreated(Tile _tile, TileViewData _viewData, BoardController _boardController) =>
        OnTileCreated((TileType)_tile, (TileViewType)_viewData, _boardController);

    public sealed override void OnDestroyed(Tile _tile, TileViewData _viewData, BoardController _boardController) =>
        OnTileDestroyed((TileType)_tile, (TileViewType)_viewData, _boardController);

    public sealed override void OnDamaged(Tile _tile, TileViewData _viewData, BoardController _boardController) =>
        OnTileDamaged((TileType)_tile, (TileViewType)_viewData, _boardController);

    public sealed override void OnTick(Tile _tile, TileViewData _viewData, BoardController _boardController) =>
        OnTileTick((TileType)_tile, (TileViewType)_viewData, _boardController);

    public sealed override void OnUpdate(Tile _tile, TileViewData _viewData, BoardController _boardController) =>
        OnTileUpdate((TileType)_tile, (TileViewType)_viewData, _boardController);

    public sealed override void OnSwapped(Tile _tile, Int2 _swapPosition, TileViewData _viewData, BoardController _boardController) =>
        OnTileSwapped((TileType)_tile, _swapPosition, (TileViewType)_viewData, _boardController);

    public sealed override void OnShuffled(Tile _tile, TileViewData _viewData, BoardController _boardController) =>
        OnTileShuffled((TileType)_tile, (TileViewType)_viewData, _boardController);

    public override void OnHint(Tile _tile, TileViewData _viewData, Int2 _hintMovePosition, BoardController _boardController,
        AnimationSettings _settings) =>
        OnTileHint((TileType)_tile, (TileViewType)_viewData, _hintMovePosition, _boardController, _settings);

    public override void OnHintGroup(Tile _tile, StandardColour_TileViewData _viewData, AnimationSettings _settings) =>
        OnTileHintGroup((TileType)_tile, _viewData, _settings);

    /// <summary>Whether a request means that the tile counts for a goal now, and so flies there instead of vanishing.</summary>
    protected static bool IsCollected(TileAnimationEvent _event, TileType _tile) => _event.Type switch
    {
        AnimationType.TileCollected => true,
        AnimationType.TileMatched or AnimationType.TileDestroyed =>
            _tile.TileArchetype.CollectGoalWhenRemoved || _tile.TileArchetype.CollectGoalWhenDamaged,
        _ => false,
    };

    protected virtual Task RunTileAnimation(TileAnimationEvent _event, TileType _tile, TileViewType _tileView,
        BoardController _boardController, CancellationToken _cancel) =>
        Task.CompletedTask;

    protected virtual void OnTileViewInit(TileType _tile, TileViewType _tileView, BoardController _boardController) { }

    protected virtual void OnTileCreated(TileType _tile, TileViewType _tileView, BoardController _boardController) { }

    protected virtual void OnTileDestroyed(TileType _tile, TileViewType _tileView, BoardController _boardController)
    {
        if (_tile.State != TileState.Matched) _tile.State = TileState.Destroyed;
    }

    protected virtual void OnTileDamaged(TileType _tile, TileViewType _tileView, BoardController _boardController) { }

    protected virtual void OnTileTick(TileType _tile, TileViewType _tileView, BoardController _boardController) { }

    protected virtual void OnTileUpdate(TileType _tile, TileViewType _tileView, BoardController _boardController) { }

    protected virtual void OnTileSwapped(TileType _tile, Int2 _swapPosition, TileViewType _tileView, BoardController _boardController) { }

    public virtual void OnTileShuffled(TileType _tile, TileViewType _tileView, BoardController _boardController) { }

    public virtual void OnTileHint(TileType _tile, TileViewType _tileView, Int2 _hintMovePosition, BoardController _boardController,
        AnimationSettings _settings) { }

    public virtual void OnTileHintGroup(TileType _tile, StandardColour_TileViewData _tileView, AnimationSettings _settings) { }
}

/// <summary>
/// The calls by which a board's presenter drives the view of a tile. Views derive from
/// <see cref="TileViewArchetype{TileType, TileViewType}"/>.
/// </summary>
public abstract class BaseTileViewArchetype : BaseViewArchetype
{
    /// <summary>A new record for one tile.</summary>
    public abstract TileViewData CreateViewData();

    /// <summary>Shows what the rules ask for. The board doesn't rest before the task ends.</summary>
    public abstract Task RunAnimation(TileAnimationEvent _event, Tile _tile, TileViewData _viewData, BoardController _boardController,
        CancellationToken _cancel);

    /// <summary>Once for each board, before the first tile of the kind is created.</summary>
    public abstract void OnInit(Tile _tile, TileViewData _viewData, BoardController _boardController);

    public abstract void OnCreated(Tile _tile, TileViewData _viewData, BoardController _boardController);

    public abstract void OnDestroyed(Tile _tile, TileViewData _viewData, BoardController _boardController);

    public abstract void OnDamaged(Tile _tile, TileViewData _viewData, BoardController _boardController);

    /// <summary>After each tick of the board.</summary>
    public abstract void OnTick(Tile _tile, TileViewData _viewData, BoardController _boardController);

    /// <summary>Once a frame.</summary>
    public abstract void OnUpdate(Tile _tile, TileViewData _viewData, BoardController _boardController);

    /// <summary>The tile moves to another square by a swap, or back when the swap is refused.</summary>
    public abstract void OnSwapped(Tile _tile, Int2 _swapPosition, TileViewData _viewData, BoardController _boardController);

    public abstract void OnShuffled(Tile _tile, TileViewData _viewData, BoardController _boardController);

    /// <param name="_hintMovePosition">Where the tile should go; its own square when it should be tapped.</param>
    public abstract void OnHint(Tile _tile, TileViewData _viewData, Int2 _hintMovePosition, BoardController _boardController,
        AnimationSettings _settings);

    /// <summary>The tile is part of the match that a hint would make.</summary>
    public abstract void OnHintGroup(Tile _tile, StandardColour_TileViewData _viewData, AnimationSettings _settings);
}

public class TileViewData : BaseViewData;
