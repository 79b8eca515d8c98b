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

    public bool HasTag(TileTag _tag) => tags.Contains(_tag);

    /// <summary>By default a tile changes places with another, never with an empty square.</summary>
    public virtual bool CanSwap(BoardState _boardState, Tile _tile, Tile? _other) =>
        _other is not null && swapType != TileSwapType.Fixed && _other.TileArchetype.SwapType != TileSwapType.Fixed;

    public virtual bool CanTap(Tile _tile) => _tile is ITappableTile;

    public virtual string GetItemCode(Tile _tile) => ItemCode;

    public virtual IEnumerable<GoalDestroyInfo> GetGoalDestroyPositions(Tile _tile, BoardState _boardState)
    {
        yield return new GoalDestroyInfo(_tile.Position, 0);
    }

    public virtual int GetGoalDistance(Tile _tile, BoardState _boardState, int _currentRequiredCount) => 1;

    public abstract void OnSpawned(Tile _tile, BoardState _boardState);

    public abstract void OnAttemptSwap(Tile _tile, Tile? _other, BoardState _boardState);

    public abstract void OnSwapped(Tile _tile, Tile? _other, BoardState _boardState);

    public abstract void OnTapped(Tile _tile, BoardState _boardState);

    public abstract void OnFall(Tile _tile, Int2 _previousPosition, BoardState _boardState);

    public abstract void OnFallEnd(Tile _tile, BoardState _boardState);

    public abstract void OnMatched(Tile _tile, TileMatch _match, BoardState _boardState);

    public abstract void OnMatchedAdjacent(Tile _tile, Tile _matchedTile, TileMatch _match, BoardState _boardState);

    public abstract void OnPlayerMove(Tile _tile, BoardState _boardState);

    public abstract void OnTick(Tile _tile, BoardState _boardState);

    public abstract void OnTurn(Tile _tile, BoardState _boardState);

    public abstract void OnDamaged(Tile _tile, int _amount, BoardState _boardState);

    public abstract void OnDestroyed(Tile _tile, BoardState _boardState);

    public abstract void OnBoardTick(BoardState _boardState);

    public abstract void OnBoardRestAfterMove(BoardState _boardState);

    public abstract void OnBoardSpawned(BoardState _boardState);

    public virtual bool GetGoalContribution(out int _contribution, out Type? _goalType, ref BaseFactory _factory,
        out ContributionType _contributionType, Match3Level _level, Match3Level.ILevelTileCell _tile)
    {
        var tileFactory = ValidateFactory<TileFactory>(_factory);
        _goalType = typeof(CollectTiles_Goal);
        _contributionType = ContributionType.Standard;
        _contribution = (collectGoalWhenDamaged ? tileFactory.StartingHealth : 0) + (collectGoalWhenRemoved ? 1 : 0);
        return _contribution != 0;
    }
}
