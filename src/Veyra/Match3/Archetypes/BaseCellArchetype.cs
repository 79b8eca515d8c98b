using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>A kind of cell with its authored flags. Kinds usually derive from <see cref="CellArchetype{CellType}"/>.</summary>
public abstract class BaseCellArchetype : BaseArchetype, ICellArchetype
{
    [Authored] internal bool allowTiles = true;
    [Authored] internal bool allowFall;
    [Authored] internal bool takesDamage;
    [Authored] internal bool collectGoalWhenDamaged;
    [Authored] internal bool hasNonStandardGravity;
    [Authored] internal List<CellTag> tags = [];

    public bool AllowTiles => allowTiles;

    public bool AllowFall => allowFall;

    public bool TakesDamage => takesDamage;

    public bool CollectGoalWhenDamaged => collectGoalWhenDamaged;

    public bool HasNonStandardGravity => hasNonStandardGravity;

    public IReadOnlyList<CellTag> Tags => tags;

    public bool HasTag(CellTag _tag) => tags.Contains(_tag);

    public virtual bool IsShielded(Cell _cell, BoardState _boardState) => false;

    public virtual string GetItemCode(Cell _cell) => ItemCode;

    public virtual IEnumerable<GoalDestroyInfo> GetGoalDestroyPositions(Cell _cell, BoardState _boardState)
    {
        yield return new GoalDestroyInfo(_cell.Position.XY, 0);
    }

    public virtual int GetGoalDistance(Cell _cell, BoardState _boardState) => 1;

    public abstract Int2 GetFallPosition(Cell _cell, BoardState _boardState);

    public abstract void OnSpawned(Cell _cell, Tile? _tile, BoardState _boardState);

    public abstract void OnFilled(Cell _cell, Tile? _tile, BoardState _boardState);

    public abstract void OnEmptied(Cell _cell, BoardState _boardState);

    public abstract void OnMatched(Cell _cell, Tile? _tile, TileMatch _match, BoardState _boardState);

    public abstract void OnMatchedAdjacent(Cell _cell, Tile? _tile, BoardState _boardState);

    public abstract void OnDamaged(Cell _cell, Tile? _tile, BoardState _boardState);

    public abstract void OnDestroyed(Cell _cell, Tile? _tile, BoardState _boardState);

    public abstract void OnStackedCellDestroyed(Cell _cell, Cell _stackedCell, Tile? _tile, BoardState _boardState);

    public abstract void OnTileDestroyed(Cell _cell, Tile? _tile, BoardState _boardState);

    public abstract void OnRestAfterMove(Cell _cell, BoardState _boardState);

    public abstract void OnRestAfterMoveLate(Cell _cell, BoardState _boardState);

    public abstract void OnRest(Cell _cell, BoardState _boardState);

    public abstract void OnTick(Cell _cell, BoardState _boardState);

    public abstract void OnTurn(Cell _cell, BoardState _boardState);

    public abstract void OnBoardTick(BoardState _boardState);

    public abstract void OnBoardRestAfterMove(BoardState _boardState);

    public abstract void OnBoardSpawned(BoardState _boardState);

    public virtual bool GetGoalContribution(out int _contribution, out Type? _goalType, ref BaseFactory _factory,
        out ContributionType _contributionType, Match3Level _level, Match3Level.ILevelTileCell _tile)
    {
        _contributionType = ContributionType.Standard;
        _contribution = 0;
        _goalType = null;
        if (_factory is not Standard_CellFactory cellFactory) return false;
        _goalType = typeof(CollectCells_Goal);
        if (collectGoalWhenDamaged) _contribution = cellFactory.StartingHealth;
        return _contribution != 0;
    }
}
