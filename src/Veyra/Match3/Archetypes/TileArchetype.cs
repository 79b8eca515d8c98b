namespace Veyra.Match3;

/// <summary>
/// Base class of tile kinds that keep their state in a class of their own. Override only the hooks you need; the others do nothing.
/// </summary>
public abstract class TileArchetype<TileType> : BaseTileArchetype where TileType : Tile
{
    public sealed override bool CanSwap(BoardState boardState, Tile tile, Tile? other) => CanTileSwap(boardState, (TileType)tile, other);

    public sealed override bool CanTap(Tile tile) => CanTapTile((TileType)tile);

    public sealed override string GetItemCode(Tile tile) => GetTileCode((TileType)tile);

    public sealed override void OnSpawned(Tile tile, BoardState boardState) => OnTileSpawned((TileType)tile, boardState);

    public sealed override void OnAttemptSwap(Tile tile, Tile? other, BoardState boardState) =>
        OnTileAttemptSwap((TileType)tile, other, boardState);

    public sealed override void OnSwapped(Tile tile, Tile? other, BoardState boardState) =>
        OnTileSwapped((TileType)tile, other, boardState);

    public sealed override void OnTapped(Tile tile, BoardState boardState) => OnTileTapped((TileType)tile, boardState);

    public sealed override void OnFall(Tile tile, Int2 previousPosition, BoardState boardState) =>
        OnTileFall((TileType)tile, previousPosition, boardState);

    public sealed override void OnFallEnd(Tile tile, BoardState boardState) => OnTileFallEnd((TileType)tile, boardState);

    public sealed override void OnMatched(Tile tile, TileMatch match, BoardState boardState) =>
        OnTileMatched((TileType)tile, match, boardState);

    public sealed override void OnMatchedAdjacent(Tile tile, Tile matchedTile, TileMatch match, BoardState boardState) =>
        OnTileMatchedAdjacent((TileType)tile, matchedTile, match, boardState);

    public sealed override void OnPlayerMove(Tile tile, BoardState boardState) => OnTilePlayerMove((TileType)tile, boardState);

    public sealed override void OnTick(Tile tile, BoardState boardState) => OnTileTick((TileType)tile, boardState);

    public sealed override void OnDamaged(Tile tile, int amount, BoardState boardState) =>
        OnTileDamaged((TileType)tile, amount, boardState);

    public sealed override void OnTurn(Tile tile, BoardState boardState) => OnTileTurn((TileType)tile, boardState);

    public sealed override void OnDestroyed(Tile tile, BoardState boardState) => OnTileDestroyed((TileType)tile, boardState);

    public sealed override IEnumerable<GoalDestroyInfo> GetGoalDestroyPositions(Tile tile, BoardState boardState) =>
        GetTileGoalDestroyPositions((TileType)tile, boardState);

    public sealed override int GetGoalDistance(Tile tile, BoardState boardState, int currentRequiredCount) =>
        GetTileGoalDistance((TileType)tile, boardState, currentRequiredCount);

    public override void OnBoardTick(BoardState boardState) { }

    public override void OnBoardRestAfterMove(BoardState boardState) { }

    public override void OnBoardSpawned(BoardState boardState) { }

    protected virtual bool CanTileSwap(BoardState boardState, TileType tile, Tile? other) => base.CanSwap(boardState, tile, other);

    protected virtual bool CanTapTile(TileType tile) => base.CanTap(tile);

    protected virtual string GetTileCode(TileType tile) => ItemCode;

    protected virtual void OnTileSpawned(TileType tile, BoardState boardState) { }

    protected virtual void OnTileAttemptSwap(TileType tile, Tile? other, BoardState boardState) { }

    protected virtual void OnTileSwapped(TileType tile, Tile? other, BoardState boardState) { }

    protected virtual void OnTileTapped(TileType tile, BoardState boardState) { }

    protected virtual void OnTileFall(TileType tile, Int2 previousPosition, BoardState boardState) { }

    protected virtual void OnTileFallEnd(TileType tile, BoardState boardState) { }

    protected virtual void OnTileMatched(TileType tile, TileMatch match, BoardState boardState) { }

    protected virtual void OnTileMatchedAdjacent(TileType tile, Tile matchedTile, TileMatch match, BoardState boardState) { }

    protected virtual void OnTilePlayerMove(TileType tile, BoardState boardState) { }

    protected virtual void OnTileTick(TileType tile, BoardState boardState) { }

    protected virtual void OnTileDamaged(TileType tile, int amount, BoardState boardState) { }

    protected virtual void OnTileTurn(TileType tile, BoardState boardState) { }

    protected virtual void OnTileDestroyed(TileType tile, BoardState boardState) { }

    protected virtual IEnumerable<GoalDestroyInfo> GetTileGoalDestroyPositions(TileType tile, BoardState boardState) =>
        base.GetGoalDestroyPositions(tile, boardState);

    protected virtual int GetTileGoalDistance(TileType tile, BoardState boardState, int currentRequiredCount) => 1;
}
