namespace Veyra.Match3;

/// <summary>
/// The rules of a kind of cell, as the board sees them: flags it reads and hooks it calls at fixed moments. The tile passed to a
/// hook is the one concerned, if any.
/// </summary>
public interface ICellArchetype : ICellTileArchetype
{
    /// <summary>Whether tiles may stand on the square.</summary>
    bool AllowTiles { get; }

    /// <summary>Whether tiles may fall through the square even when they may not stand there.</summary>
    bool AllowFall { get; }

    /// <summary>Whether something else on its square shields the cell from damage now.</summary>
    bool IsShielded(Cell cell, BoardState boardState);

    /// <summary>Whether a goal counts each hit the cell survives, not its destruction.</summary>
    bool CollectGoalWhenDamaged { get; }

    /// <summary>Whether tiles may leave the square to somewhere other than its neighbour below.</summary>
    bool HasNonStandardGravity { get; }

    /// <summary>Where a tile on this square falls next.</summary>
    Int2 GetFallPosition(Cell cell, BoardState boardState);

    bool HasTag(CellTag tag);

    /// <summary>The cell's short code in a board written as text.</summary>
    string GetItemCode(Cell cell);

    void OnSpawned(Cell cell, Tile? tile, BoardState boardState);

    /// <summary>When a tile has fallen into the square.</summary>
    void OnFilled(Cell cell, Tile? tile, BoardState boardState);

    void OnMatched(Cell cell, Tile? tile, TileMatch match, BoardState boardState);

    /// <summary>When a tile beside the square's own was matched; <paramref name="tile"/> is the matched one.</summary>
    void OnMatchedAdjacent(Cell cell, Tile? tile, BoardState boardState);

    void OnDamaged(Cell cell, Tile? tile, BoardState boardState);

    void OnDestroyed(Cell cell, Tile? tile, BoardState boardState);

    /// <summary>When another cell of the same square was destroyed.</summary>
    void OnStackedCellDestroyed(Cell cell, Cell stackedCell, Tile? tile, BoardState boardState);

    /// <summary>When the tile of the square was taken off the board.</summary>
    void OnTileDestroyed(Cell cell, Tile? tile, BoardState boardState);

    void OnRestAfterMove(Cell cell, BoardState boardState);

    /// <summary>After <see cref="OnRestAfterMove"/> of all cells and kinds.</summary>
    void OnRestAfterMoveLate(Cell cell, BoardState boardState);

    void OnRest(Cell cell, BoardState boardState);

    void OnTick(Cell cell, BoardState boardState);

    /// <summary>Once per move, when the board first rests after it.</summary>
    void OnTurn(Cell cell, BoardState boardState);

    /// <summary>The squares to destroy to make progress on a goal of this kind.</summary>
    IEnumerable<GoalDestroyInfo> GetGoalDestroyPositions(Cell cell, BoardState boardState);

    /// <summary>How much clearing the cell still needs before it counts.</summary>
    int GetGoalDistance(Cell cell, BoardState boardState);
}

/// <summary>Tags by which rules and visuals tell kinds of cells apart. The numbers are stored in content.</summary>
public enum CellTag
{
    Lock = 0,
    Carpet = 1,
    Collectable = 2,
    Obstacle = 3,
    DamageSpreadable = 4,
    Blocker = 5,
    Layout = 6,
}
