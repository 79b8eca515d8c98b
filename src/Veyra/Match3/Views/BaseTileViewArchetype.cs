namespace Veyra.Match3;

/// <summary>The calls by which a board's presenter drives the view of a tile. Views derive from <see cref="TileViewArchetype{TileType, TileViewType}"/>.</summary>
public abstract class BaseTileViewArchetype : BaseViewArchetype
{
    /// <summary>A new record for one tile.</summary>
    public abstract TileViewData CreateViewData();

    /// <summary>Shows what the rules ask for. The board doesn't rest before the task ends.</summary>
    public abstract Task RunAnimation(TileAnimationEvent _event, Tile _tile, TileViewData _viewData, BoardController _boardController, CancellationToken _cancel);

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
    public abstract void OnHint(Tile _tile, TileViewData _viewData, Int2 _hintMovePosition, BoardController _boardController, AnimationSettings _settings);

    /// <summary>The tile is part of the match that a hint would make.</summary>
    public abstract void OnHintGroup(Tile _tile, StandardColour_TileViewData _viewData, AnimationSettings _settings);
}
