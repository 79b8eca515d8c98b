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

    public bool HasTag(CellTag tag) => tags.Contains(tag);

    public virtual bool IsShielded(Cell cell, BoardState boardState) => false;

    public virtual string GetItemCode(Cell cell) => ItemCode;

    public virtual IEnumerable<GoalDestroyInfo> GetGoalDestroyPositions(Cell cell, BoardState boardState)
    {
        yield return new GoalDestroyInfo(cell.Position.XY, 0);
    }

    public virtual int GetGoalDistance(Cell cell, BoardState boardState) => 1;

    public abstract Int2 GetFallPosition(Cell cell, BoardState boardState);

    public abstract void OnSpawned(Cell cell, Tile? tile, BoardState boardState);

    public abstract void OnFilled(Cell cell, Tile? tile, BoardState boardState);

    public abstract void OnEmptied(Cell cell, BoardState boardState);

    public abstract void OnMatched(Cell cell, Tile? tile, TileMatch match, BoardState boardState);

    public abstract void OnMatchedAdjacent(Cell cell, Tile? tile, BoardState boardState);

    public abstract void OnDamaged(Cell cell, Tile? tile, BoardState boardState);

    public abstract void OnDestroyed(Cell cell, Tile? tile, BoardState boardState);

    public abstract void OnStackedCellDestroyed(Cell cell, Cell stackedCell, Tile? tile, BoardState boardState);

    public abstract void OnTileDestroyed(Cell cell, Tile? tile, BoardState boardState);

    public abstract void OnRestAfterMove(Cell cell, BoardState boardState);

    public abstract void OnRestAfterMoveLate(Cell cell, BoardState boardState);

    public abstract void OnRest(Cell cell, BoardState boardState);

    public abstract void OnTick(Cell cell, BoardState boardState);

    public abstract void OnTurn(Cell cell, BoardState boardState);

    public abstract void OnBoardTick(BoardState boardState);

    public abstract void OnBoardRestAfterMove(BoardState boardState);

    public abstract void OnBoardSpawned(BoardState boardState);

    public virtual bool GetGoalContribution(out int contribution, out Type? goalType, ref BaseFactory factory,
        out ContributionType contributionType, Match3Level level, Match3Level.ILevelTileCell tile)
    {
        contributionType = ContributionType.Standard;
        contribution = 0;
        goalType = null;
        if (factory is not Standard_CellFactory cellFactory) return false;
        goalType = typeof(CollectCells_Goal);
        if (collectGoalWhenDamaged) contribution = cellFactory.StartingHealth;
        return contribution != 0;
    }
}
