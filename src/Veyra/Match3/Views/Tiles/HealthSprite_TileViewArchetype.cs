namespace Veyra.Match3;

/// <summary>Tiles that show how much they have suffered.</summary>
public sealed partial class HealthSprite_TileViewArchetype : Sprite_TileViewArchetype<Tile, SpriteRenderer_TileViewData>
{
    /// <summary>The first one that reaches the tile's health counts.</summary>
    [Authored] List<HealthSprite> healthSprites = [];

    protected override Sprite? GetSprite(Tile _tile, SpriteRenderer_TileViewData _tileView, BoardController _boardController)
    {
        foreach (var entry in healthSprites)
            if (entry.Health >= _tile.Health) return entry.Sprite;
        throw new InvalidOperationException($"No health sprite found for tile with health: {_tile.Health} on view archetype: {Name}");
    }

    protected override Color GetColour(Tile _tile, SpriteRenderer_TileViewData _tileView, BoardController _boardController) => Color.White;

    protected override void OnTileDamaged(Tile _tile, SpriteRenderer_TileViewData _tileView, BoardController _boardController)
    {
        base.OnTileDamaged(_tile, _tileView, _boardController);
        ShowHit(_tileView);
    }
}
