namespace Veyra.Match3;

/// <summary>The view of a kind of tile with its own record. It overrides only the calls it needs; the others do nothing.</summary>
public abstract class TileViewArchetype<TileType, TileViewType> : BaseTileViewArchetype where TileType : Tile where TileViewType : TileViewData, new()
{
    public sealed override TileViewData CreateViewData() => new TileViewType();

    public sealed override Task RunAnimation(TileAnimationEvent _event, Tile _tile, TileViewData _viewData, BoardController _boardController, CancellationToken _cancel) =>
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

    public override void OnHint(Tile _tile, TileViewData _viewData, Int2 _hintMovePosition, BoardController _boardController, AnimationSettings _settings) =>
        OnTileHint((TileType)_tile, (TileViewType)_viewData, _hintMovePosition, _boardController, _settings);

    public override void OnHintGroup(Tile _tile, StandardColour_TileViewData _viewData, AnimationSettings _settings) =>
        OnTileHintGroup((TileType)_tile, _viewData, _settings);

    /// <summary>Whether a request means that the tile counts for a goal now, and so flies there instead of vanishing.</summary>
    protected static bool IsCollected(TileAnimationEvent _event, TileType _tile) => _event.Type switch
    {
        AnimationType.TileCollected => true,
        AnimationType.TileMatched or AnimationType.TileDestroyed => _tile.TileArchetype.CollectGoalWhenRemoved || _tile.TileArchetype.CollectGoalWhenDamaged,
        _ => false,
    };

    protected virtual Task RunTileAnimation(TileAnimationEvent _event, TileType _tile, TileViewType _tileView, BoardController _boardController, CancellationToken _cancel) =>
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

    public virtual void OnTileHint(TileType _tile, TileViewType _tileView, Int2 _hintMovePosition, BoardController _boardController, AnimationSettings _settings) { }

    public virtual void OnTileHintGroup(TileType _tile, StandardColour_TileViewData _tileView, AnimationSettings _settings) { }
}
