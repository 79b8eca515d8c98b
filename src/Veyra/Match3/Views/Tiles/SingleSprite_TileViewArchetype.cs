namespace Veyra.Match3;

/// <summary>Tiles that always look the same.</summary>
public sealed class SingleSprite_TileViewArchetype : Sprite_TileViewArchetype<Tile, SpriteRenderer_TileViewData>
{
    [Authored] Sprite? sprite;
    [Authored] Color color = Color.White;

    /// <summary>Some give away several collectables without disappearing.</summary>
    protected override Task RunTileAnimation(TileAnimationEvent e, Tile tile, SpriteRenderer_TileViewData tileView,
        BoardController boardController, CancellationToken cancel)
    {
        if (e.Type == AnimationType.TileCollected) ShowHit(tileView);
        return base.RunTileAnimation(e, tile, tileView, boardController, cancel);
    }

    protected override Sprite? GetSprite(Tile tile, SpriteRenderer_TileViewData tileView, BoardController boardController) => sprite;

    protected override Color GetColour(Tile tile, SpriteRenderer_TileViewData tileView, BoardController boardController) => color;
}

/// <summary>Tiles that show how damaged they are.</summary>
public sealed class HealthSprite_TileViewArchetype : Sprite_TileViewArchetype<Tile, SpriteRenderer_TileViewData>
{
    /// <summary>The first entry with at least the tile's health is used.</summary>
    [Authored] List<HealthSprite> healthSprites = [];

    protected override Sprite? GetSprite(Tile tile, SpriteRenderer_TileViewData tileView, BoardController boardController)
    {
        foreach (var entry in healthSprites)
            if (entry.Health >= tile.Health) return entry.Sprite;
        throw new InvalidOperationException($"No health sprite found for tile with health: {tile.Health} on view archetype: {Name}");
    }

    protected override Color GetColour(Tile tile, SpriteRenderer_TileViewData tileView, BoardController boardController) => Color.White;

    protected override void OnTileDamaged(Tile tile, SpriteRenderer_TileViewData tileView, BoardController boardController)
    {
        base.OnTileDamaged(tile, tileView, boardController);
        ShowHit(tileView);
    }

    /// <summary>A picture, and the highest health that it shows.</summary>
    public struct HealthSprite
    {
        public int Health;
        public Sprite? Sprite;
    }
}
