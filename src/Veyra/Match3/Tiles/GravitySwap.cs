using Larkspur.Events;

namespace Veyra.Match3;

/// <summary>Changes the whole board's gravity to its own direction when hit.</summary>
public sealed class GravitySwap_Tile(Direction swapGravityDirection, ITileArchetype archetype, Int2 position, int health, Int2 size,
    Match3Level.LevelTile levelTile)
    : Tile(archetype, position, health, size, levelTile)
{
    public readonly Direction SwapGravityDirection = swapGravityDirection;
}

/// <summary>Gravity swaps: an adjacent match or a hit makes all tiles fall in their direction. They stay on the board.</summary>
public class GravitySwap_TileArchetype : ReactingTileArchetype<GravitySwap_Tile>
{
    protected override void React(GravitySwap_Tile tile, BoardState boardState)
    {
        var direction = tile.SwapGravityDirection;
        var previous = boardState.Positioning.GetCellAtPosition(tile.Position, true)?.Gravity ?? direction;
        if (direction != Direction.Down) boardState.Positioning.SetNonStandardGravity();
        foreach (var cell in boardState.Cells.Items) cell?.SetGravity(direction, boardState);
        if (previous == direction) return;
        tile.RunAnimation(new(AnimationType.GravitySwap, tile), null, boardState);
        if (boardState.IsWatched) EventManager.Fire("GravitySwapGoalCollected", this);
    }
}

public class GravitySwap_TileFactory : Standard_TileFactory
{
    [Authored] internal Direction swapGravityDirection;

    public override Tile CreateTile(Int2 position, BoardState boardState, Match3Level.LevelTile levelTile) =>
        new GravitySwap_Tile(swapGravityDirection, TileArchetype, position, StartingHealth, Size, levelTile);
}
