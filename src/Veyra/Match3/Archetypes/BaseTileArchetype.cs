using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>A kind of tile with its authored flags. Kinds usually derive from <see cref="TileArchetype{TileType}"/>.</summary>
public abstract class BaseTileArchetype : BaseArchetype, ITileArchetype
{
    [Authored] internal bool canFall = true;
    [Authored] internal TileSwapType swapType = TileSwapType.SwapMatch;
    [Authored] internal bool takesDamage = true;
    [Authored] internal bool preventBombDamagePropogation;
    [Authored] internal bool collectGoalWhenRemoved = true;
    [Authored] internal bool collectGoalWhenDamaged;
    [Authored] internal bool fullyDestroyedByStapler = true;
    [Authored] internal List<TileTag> tags = [];

    public bool CanFall { get => canFall; set => canFall = value; }

    public TileSwapType SwapType { get => swapType; set => swapType = value; }

    public bool TakesDamage => takesDamage;

    public bool PreventBombDamagePropogation => preventBombDamagePropogation;

    public bool CollectGoalWhenRemoved => collectGoalWhenRemoved;

    public bool CollectGoalWhenDamaged => collectGoalWhenDamaged;

    public bool FullyDestroyedByStapler => fullyDestroyedByStapler;

    public IReadOnlyList<TileTag> Tags => tags;

    public virtual bool HasSharedGoalDistance => false;

    public bool HasTag(TileTag tag) => tags.Contains(tag);

    /// <summary>By default, a tile can be swapped with another tile, but not with an empty square.</summary>
    public virtual bool CanSwap(BoardState boardState, Tile tile, Tile? other) =>
        other is not null && swapType != TileSwapType.Fixed && other.TileArchetype.SwapType != TileSwapType.Fixed;

    public virtual bool CanTap(Tile tile) => tile is ITappableTile;

    public virtual string GetItemCode(Tile tile) => ItemCode;

    public virtual IEnumerable<GoalDestroyInfo> GetGoalDestroyPositions(Tile tile, BoardState boardState)
    {
        yield return new GoalDestroyInfo(tile.Position, 0);
    }

    public virtual int GetGoalDistance(Tile tile, BoardState boardState, int currentRequiredCount) => 1;

    public abstract void OnSpawned(Tile tile, BoardState boardState);

    public abstract void OnAttemptSwap(Tile tile, Tile? other, BoardState boardState);

    public abstract void OnSwapped(Tile tile, Tile? other, BoardState boardState);

    public abstract void OnTapped(Tile tile, BoardState boardState);

    public abstract void OnFall(Tile tile, Int2 previousPosition, BoardState boardState);

    public abstract void OnFallEnd(Tile tile, BoardState boardState);

    public abstract void OnMatched(Tile tile, TileMatch match, BoardState boardState);

    public abstract void OnMatchedAdjacent(Tile tile, Tile matchedTile, TileMatch match, BoardState boardState);

    public abstract void OnPlayerMove(Tile tile, BoardState boardState);

    public abstract void OnTick(Tile tile, BoardState boardState);

    public abstract void OnTurn(Tile tile, BoardState boardState);

    public abstract void OnDamaged(Tile tile, int amount, BoardState boardState);

    public abstract void OnDestroyed(Tile tile, BoardState boardState);

    public abstract void OnBoardTick(BoardState boardState);

    public abstract void OnBoardRestAfterMove(BoardState boardState);

    public abstract void OnBoardSpawned(BoardState boardState);

    public virtual bool GetGoalContribution(out int contribution, out Type? goalType, ref BaseFactory factory,
        out ContributionType contributionType, Match3Level level, Match3Level.ILevelTileCell tile)
    {
        var tileFactory = ValidateFactory<TileFactory>(factory);
        goalType = typeof(CollectTiles_Goal);
        contributionType = ContributionType.Standard;
        contribution = (collectGoalWhenDamaged ? tileFactory.StartingHealth : 0) + (collectGoalWhenRemoved ? 1 : 0);
        return contribution != 0;
    }
}
