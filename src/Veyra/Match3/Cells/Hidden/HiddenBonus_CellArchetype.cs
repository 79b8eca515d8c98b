namespace Veyra.Match3;

/// <summary>A hidden collectable that turns the gems above it into bombs when it is found, and sets them off.</summary>
public class HiddenBonus_CellArchetype : HiddenCollectable_CellArchetype
{
    /// <summary>The tiles among which chance chooses.</summary>
    [Authored] internal List<TileFactory> spawnBombs = [];

    protected override void OnCellDestroyed(Cell _cell, Tile? _tile, BoardState _boardState)
    {
        if (spawnBombs.Count == 0)
        {
            EngineLog.Error($"{Name} has no tiles to spawn: write some under \"spawnBombs\".", this);
            return;
        }
        // A bomb may already change the squares that come after it.
        foreach (var position in CoveredPositions(_cell))
            if (MayTurnIntoBomb(position, _boardState)) SpawnBomb(position, _boardState);
    }

    static bool MayTurnIntoBomb(Int2 position, BoardState boardState) => boardState.Tiles[position] is not { } tile
        || (tile is StandardColour_Tile && !boardState.TileRequired(tile));

    void SpawnBomb(Int2 position, BoardState boardState)
    {
        boardState.Tiles[position]?.Remove();
        var bomb = spawnBombs[boardState.Random.Index(spawnBombs.Count)].CreateTile(position, boardState, default);
        bomb.Frozen = true;
        boardState.Tiles[position] = bomb;
        boardState.RegisterArchetypeOnBoard(bomb.TileArchetype);
        bomb.Damage(1, boardState);
    }
}
