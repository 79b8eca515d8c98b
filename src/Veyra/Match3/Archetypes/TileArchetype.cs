namespace Veyra.Match3;

/// <summary>
/// A kind of tile that keeps its state in a record of its own class. It overrides only the hooks it needs; the others do nothing.
/// </summary>
public abstract class TileArchetype<TileType> : BaseTileArchetype where TileType : Tile
{
    public sealed override bool CanSwap(BoardState _boardState, Tile _tile, Tile? _other) =>
        CanTileSwap(_boardState, (TileType)_tile, _other);

    public sealed override bool CanTap(Tile _tile) => CanTapTile((TileType)_tile);

    public sealed override string GetItemCode(Tile _tile) => GetTileCode((TileType)_tile);

    public sealed override void OnSpawned(Tile _tile, BoardState _boardState) => OnTileSpawned((TileType)_tile, _boardState);

    public sealed override void OnAttemptSwap(Tile _tile, Tile? _other, BoardState _boardState) =>
        OnTileAttemptSwap((TileType)_tile, _other, _boardState);

    public sealed override void OnSwapped(Tile _tile, Tile? _other, BoardState _boardState) =>
        OnTileSwapped((TileType)_tile, _other, _boardState);

    public sealed override void OnTapped(Tile _tile, BoardState _boardState) => OnTileTapped((TileType)_tile, _boardState);

    public sealed override void OnFall(Tile _tile, Int2 _previousPosition, BoardState _boardState) =>
        OnTileFall((TileType)_tile, _previousPosition, _boardState);

    public sealed override void OnFallEnd(Tile _tile, BoardState _boardState) => OnTileFallEnd((TileType)_tile, _boardState);

    public sealed override void OnMatched(Tile _tile, TileMatch _match, BoardState _boardState) =>
        OnTileMatched((TileType)_tile, _match, _boardState);

    public sealed override void OnMatchedAdjacent(Tile _tile, Tile _matchedTile, TileMatch _match, BoardState _boardState) =>
        OnTileMatchedAdjacent((TileType)_tile, _matchedTile, _match, _boardState);

    public sealed override void OnPlayerMove(Tile _tile, BoardState _boardState) => OnTilePlayerMove((TileType)_tile, _boardState);

    public sealed override void OnTick(Tile _tile, BoardState _boardState) => OnTileTick((TileType)_tile, _boardState);

    public sealed override void OnDamaged(Tile _tile, int _amount, BoardState _boardState) =>
        OnTileDamaged((TileType)_tile, _amount, _boardState);

    public sealed override void OnTurn(Tile _tile, BoardState _boardState) => OnTileTurn((TileType)_tile, _boardState);

    public sealed override void OnDestroyed(Tile _tile, BoardState _boardState) => OnTileDestroyed((TileType)_tile, _boardState);

    public sealed override IEnumerable<GoalDestroyInfo> GetGoalDestroyPositions(Tile _tile, BoardState _boardState) =>
        GetTileGoalDestroyPositions((TileType)_tile, _boardState);

    public sealed override int GetGoalDistance(Tile _tile, BoardState _boardState, int _currentRequiredCount) =>
        GetTileGoalDistance((TileType)_tile, _boardState, _currentRequiredCount);

    public override void OnBoardTick(BoardState _boardState) { }

    public override void OnBoardRestAfterMove(BoardState _boardState) { }

    public override void OnBoardSpawned(BoardState _boardState) { }

    protected virtual bool CanTileSwap(BoardState _boardState, TileType _tile, Tile? _other) => base.CanSwap(_boardState, _tile, _other);

    protected virtual bool CanTapTile(TileType _tile) => base.CanTap(_tile);

    protected virtual string GetTileCode(TileType _tile) => ItemCode;

    protected virtual void OnTileSpawned(TileType _tile, BoardState _boardState) { }

    protected virtual void OnTileAttemptSwap(TileType _tile, Tile? _other, BoardState _boardState) { }

    protected virtual void OnTileSwapped(TileType _tile, Tile? _other, BoardState _boardState) { }

    protected virtual void OnTileTapped(TileType _tile, BoardState _boardState) { }

    protected virtual void OnTileFall(TileType _tile, Int2 _previousPosition, BoardState _boardState) { }

    protected virtual void OnTileFallEnd(TileType _tile, BoardState _boardState) { }

    protected virtual void OnTileMatched(TileType _tile, TileMatch _match, BoardState _boardState) { }

    protected virtual void OnTileMatchedAdjacent(TileType _tile, Tile _matchedTile, TileMatch _match, BoardState _boardState) { }

    protected virtual void OnTilePlayerMove(TileType _tile, BoardState _boardState) { }

    protected virtual void OnTileTick(TileType _tile, BoardState _boardState) { }

    protected virtual void OnTileDamaged(TileType _tile, int _amount, BoardState _boardState) { }

    protected virtual void OnTileTurn(TileType _tile, BoardState _boardState) { }

    protected virtual void OnTileDestroyed(TileType _tile, BoardState _boardState) { }

    protected virtual IEnumerable<GoalDestroyInfo> GetTileGoalDestroyPositions(TileType _tile, BoardState _boardState) =>
        base.GetGoalDestroyPositions(_tile, _boardState);

    protected virtual int GetTileGoalDistance(TileType _tile, BoardState _boardState, int _currentRequiredCount) => 1;
}
