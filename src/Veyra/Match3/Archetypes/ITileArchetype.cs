namespace Veyra.Match3;

/// <summary>The rules of a kind of tile, as the board sees them: flags it reads and hooks it calls at fixed moments.</summary>
public interface ITileArchetype : ICellTileArchetype
{
    bool CanFall { get; }

    TileSwapType SwapType { get; }

    /// <summary>Whether a bomb's damage stops at such a tile.</summary>
    bool PreventBombDamagePropogation { get; }

    /// <summary>Whether a goal counts the tile when it leaves the board.</summary>
    bool CollectGoalWhenRemoved { get; }

    /// <summary>Whether a goal counts each hit the tile takes.</summary>
    bool CollectGoalWhenDamaged { get; }

    /// <summary>Whether the first piece alone determines how far a goal of this kind is from completion.</summary>
    bool HasSharedGoalDistance { get; }

    /// <summary>Whether the stapler hits the tile until it is gone, not just once.</summary>
    bool FullyDestroyedByStapler { get; }

    bool HasTag(TileTag tag);

    bool CanSwap(BoardState boardState, Tile tile, Tile? other);

    bool CanTap(Tile tile);

    /// <summary>The tile's short code in a board written as text.</summary>
    string GetItemCode(Tile tile);

    void OnSpawned(Tile tile, BoardState boardState);

    /// <summary>After the swap on the grid, before it is known whether it will be undone.</summary>
    void OnAttemptSwap(Tile tile, Tile? other, BoardState boardState);

    /// <summary>Once the swap is final.</summary>
    void OnSwapped(Tile tile, Tile? other, BoardState boardState);

    void OnTapped(Tile tile, BoardState boardState);

    /// <summary>Each time gravity moves the tile one square.</summary>
    void OnFall(Tile tile, Int2 previousPosition, BoardState boardState);

    /// <summary>When it can't fall any further.</summary>
    void OnFallEnd(Tile tile, BoardState boardState);

    void OnMatched(Tile tile, TileMatch match, BoardState boardState);

    /// <summary>Once for each match beside the tile.</summary>
    void OnMatchedAdjacent(Tile tile, Tile matchedTile, TileMatch match, BoardState boardState);

    void OnTick(Tile tile, BoardState boardState);

    /// <summary>Once per move, when the board first rests after it.</summary>
    void OnTurn(Tile tile, BoardState boardState);

    /// <summary>After the tile has lost health, before anything else happens.</summary>
    void OnDamaged(Tile tile, int amount, BoardState boardState);

    void OnDestroyed(Tile tile, BoardState boardState);

    /// <summary>The squares to destroy to make progress on a goal of this kind.</summary>
    IEnumerable<GoalDestroyInfo> GetGoalDestroyPositions(Tile tile, BoardState boardState);

    /// <summary>How much clearing the tile still needs before it counts.</summary>
    int GetGoalDistance(Tile tile, BoardState boardState, int currentRequiredCount);
}

/// <summary>Tags by which rules and visuals tell kinds of tiles apart. The numbers are stored in content.</summary>
public enum TileTag
{
    StandardColour = 0,
    Bomb = 1,
    Obstacle = 2,
    Blocker = 3,
    BlockerDrop = 4,
    GravityCollectable = 5,
}

/// <summary>Whether the player can swap a kind of tile, and when.</summary>
public enum TileSwapType
{
    /// <summary>Never swapped.</summary>
    Fixed = 0,

    /// <summary>A swap with it is valid without a match.</summary>
    SwapAlways = 1,

    /// <summary>A swap with it is valid only if it makes a match.</summary>
    SwapMatch = 2,
}

/// <summary>A kind of gem that chooses its colour when swapped. Move searches ask for that colour beforehand.</summary>
public interface IColourChooser
{
    /// <summary>The match that a gem would make in its current position. Doesn't change the gem.</summary>
    TileMatch? FindBestMatch(Tile tile, BoardState boardState);
}

/// <summary>A tile that takes part in colour matches. It must call <c>NoteChange</c> whenever its colour changes.</summary>
public interface IMatchableTile
{
    TileColour Colour { get; }
}

/// <summary>A tile that shows when it is selected.</summary>
public interface ISelectableTile
{
    void OnTileSelected(bool selectionOn, BaseViewData viewData);
}

/// <summary>Marks tiles that the player sets off with a tap.</summary>
public interface ITappableTile;
