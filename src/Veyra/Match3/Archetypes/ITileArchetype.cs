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

    bool HasTag(TileTag _tag);

    bool CanSwap(BoardState _boardState, Tile _tile, Tile? _other);

    bool CanTap(Tile _tile);

    /// <summary>The short code of the tile in a board written as text.</summary>
    string GetItemCode(Tile _tile);

    void OnSpawned(Tile _tile, BoardState _boardState);

    /// <summary>After the swap was carried out on the grid and before it is known whether it stands.</summary>
    void OnAttemptSwap(Tile _tile, Tile? _other, BoardState _boardState);

    /// <summary>Once the swap stands.</summary>
    void OnSwapped(Tile _tile, Tile? _other, BoardState _boardState);

    void OnTapped(Tile _tile, BoardState _boardState);

    /// <summary>Each time gravity moves the tile one square.</summary>
    void OnFall(Tile _tile, Int2 _previousPosition, BoardState _boardState);

    /// <summary>When there is nowhere further to fall.</summary>
    void OnFallEnd(Tile _tile, BoardState _boardState);

    void OnMatched(Tile _tile, TileMatch _match, BoardState _boardState);

    /// <summary>Once for each match beside the tile.</summary>
    void OnMatchedAdjacent(Tile _tile, Tile _matchedTile, TileMatch _match, BoardState _boardState);

    void OnTick(Tile _tile, BoardState _boardState);

    /// <summary>Once a move, when the board first rests after it.</summary>
    void OnTurn(Tile _tile, BoardState _boardState);

    /// <summary>After the tile's health was lowered and before anything else comes of it.</summary>
    void OnDamaged(Tile _tile, int _amount, BoardState _boardState);

    void OnDestroyed(Tile _tile, BoardState _boardState);

    /// <summary>Squares whose destruction brings a goal of this kind forward.</summary>
    IEnumerable<GoalDestroyInfo> GetGoalDestroyPositions(Tile _tile, BoardState _boardState);

    /// <summary>How much clearing the tile still needs before it counts.</summary>
    int GetGoalDistance(Tile _tile, BoardState _boardState, int _currentRequiredCount);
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
    TileMatch? FindBestMatch(Tile _tile, BoardState _boardState);
}

/// <summary>A tile that takes part in colour matches. Whenever its colour changes it calls <c>NoteChange</c>.</summary>
public interface IMatchableTile
{
    TileColour Colour { get; }
}

/// <summary>A tile that shows when the player takes hold of it.</summary>
public interface ISelectableTile
{
    void OnTileSelected(bool _selectionOn, BaseViewData _viewData);
}

/// <summary>Marks tiles that the player sets off with a tap.</summary>
public interface ITappableTile;
