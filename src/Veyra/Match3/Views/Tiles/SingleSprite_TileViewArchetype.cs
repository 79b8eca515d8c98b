namespace Veyra.Match3;

/// <summary>Tiles that always look the same.</summary>
public sealed class SingleSprite_TileViewArchetype : Sprite_TileViewArchetype<Tile, SpriteRenderer_TileViewData>
{
    [Authored] Sprite? sprite;
    [Authored] Color color = Color.White;

    /// <summary>Some give away one collectable after the other, and stay.</summary>
    protected override Task RunTileAnimation(TileAnimationEvent _event, Tile _tile, SpriteRenderer_TileViewData _tileView,
        BoardController _boardController, CancellationToken _cancel)
    {
        if (_event.Type == AnimationType.TileCollected) ShowHit(_tileView);
        return base.RunTileAnimation(_event, _tile, _tileView, _boardController, _cancel);
    }

    protected override Sprite? GetSprite(Tile _tile, SpriteRenderer_TileViewData _tileView, BoardController _boardController) => sprite;

    protected override Color GetColour(Tile _tile, SpriteRenderer_TileViewData _tileView, BoardController _boardController) => color;
}

/// <summary>Tiles that show how much they have suffered.</summary>
public sealed class HealthSprite_TileViewArchetype : Sprite_TileViewArchetype<Tile, SpriteRenderer_TileViewData>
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

    /// <summary>A picture, and the highest health that it shows.</summary>
    public struct HealthSprite
    {
        public int Health;
        public Sprite? Sprite;
    }
}
