namespace Veyra.Match3;

/// <summary>A box that adds coins to the level's reward.</summary>
public class Box_AddCash_TileArchetype : Box_TileArchetype
{
    [Authored] internal int cashToAdd = 1;

    protected override void OnTileDestroyed(Tile _tile, BoardState _boardState) => _boardState.ExtraCash += cashToAdd;
}
