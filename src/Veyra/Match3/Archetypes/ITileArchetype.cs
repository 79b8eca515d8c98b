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

    /// <summary>Whether the first piece alone tells how far a goal of this kind is from its end.</summary>
    bool HasSharedGoalDistance { get; }

    /// <summary>Whether the stapler hits the tile until it is gone, not just once.</summary>
    bool FullyDestroyedByStapler { get; }

    bool HasTag(TileTag tag);

    bool CanSwap(BoardState boardState, Tile tile, Tile? other);

    bool CanTap(Tile tile);

    /// <summary>The short code of the tile in a board written as text.</summary>
    string GetItemCode(Tile tile);

    void OnSpawned(Tile tile, BoardState boardState);

    /// <summary>After the swap was carried out on the grid and before it is known whether it stands.</summary>
    void OnAttemptSwap(Tile tile, Tile? other, BoardState boardState);

    /// <summary>Once the swap stands.</summary>
    void OnSwapped(Tile tile, Tile? other, BoardState boardState);

    void OnTapped(Tile tile, BoardState boardState);

    /// <summary>Each time gravity moves the tile one square.</summary>
    void OnFall(Tile tile, Int2 previousPosition, BoardState boardState);

    /// <summary>When there is nowhere further to fall.</summary>
    void OnFallEnd(Tile tile, BoardState boardState);

    void OnMatched(Tile tile, TileMatch match, BoardState boardState);

    /// <summary>Once for each match beside the tile.</summary>
    void OnMatchedAdjacent(Tile tile, Tile matchedTile, TileMatch match, BoardState boardState);

    void OnTick(Tile tile, BoardState boardState);

    /// <summary>Once a move, when the board first rests after it.</summary>
    void OnTurn(Tile tile, BoardState boardState);

    /// <summary>After the tile's health was lowered and before anything else comes of it.</summary>
    void OnDamaged(Tile tile, int amount, BoardState boardState);

    void OnDestroyed(Tile tile, BoardState boardState);

    /// <summary>Squares whose destruction brings a goal of this kind forward.</summary>
    IEnumerable<GoalDestroyInfo> GetGoalDestroyPositions(Tile tile, BoardState boardState);

    /// <summary>How much clearing the tile still needs before it counts.</summary>
    int GetGoalDistance(Tile tile, BoardState boardState, int currentRequiredCount);
}

/// <summary>Free labels by which rules and looks tell kinds of tiles apart. The numbers are stored in content.</summary>
public enum TileTag
{
    StandardColour = 0,
    Bomb = 1,
    Obstacle = 2,
    Blocker = 3,
    BlockerDrop = 4,
    GravityCollectable = 5,
}

/// <summary>How a kind of tile takes part in the player's swaps.</summary>
public enum TileSwapType
{
    /// <summary>Never swapped.</summary>
    Fixed = 0,

    /// <summary>A swap with it stands without a match.</summary>
    SwapAlways = 1,

    /// <summary>A swap with it stands only if it makes a match.</summary>
    SwapMatch = 2,
}

/// <summary>A kind of gems that choose their colour when they are swapped. Whoever seeks moves asks for it beforehand.</summary>
public interface IColourChooser
{
    /// <summary>The match that a gem would make where it stands now. The gem stays as it is.</summary>
    TileMatch? FindBestMatch(Tile tile, BoardState boardState);
}

/// <summary>A tile that takes part in colour matches. Whenever its colour changes it calls <c>NoteChange</c>.</summary>
public interface IMatchableTile
{
    TileColour Colour { get; }
}

/// <summary>A tile that shows when the player takes hold of it.</summary>
public interface ISelectableTile
{
    void OnTileSelected(bool selectionOn, BaseViewData viewData);
}

/// <summary>Marks tiles that the player sets off with a tap.</summary>
public interface ITappableTile;
