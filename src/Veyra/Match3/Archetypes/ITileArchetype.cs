namespace Veyra.Match3;

/// <summary>The rules of a kind of tile, as the board sees them: flags it reads and hooks it calls at fixed moments.</summary>
public interface ITileArchetype : ICellTileArchetype
{
    string Name { get; }

    bool CanFall { get; }

    TileSwapType SwapType { get; }

    /// <summary>When false, damage is ignored.</summary>
    bool TakesDamage { get; }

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

    /// <summary>Name of the event fired when a tile survives a hit; empty for none.</summary>
    string OnDamagedEvent { get; }

    /// <summary>Name of the event fired when damage destroys a tile; empty for none.</summary>
    string OnDestroyedEvent { get; }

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
