namespace Veyra.Match3;

/// <summary>Tiles that always look the same.</summary>
public sealed class SingleSprite_TileViewArchetype : Sprite_TileViewArchetype<Tile, SpriteRenderer_TileViewData>
{
    [Authored] Sprite? sprite;
    [Authored] Color color = Color.White;

    /// <summary>Some give away one collectable after the other, and stay.</summary>
    protected override Task RunTileAnimation(TileAnimationEvent _event, Tile _tile, SpriteRenderer_TileViewData _tileView, BoardController _boardController, CancellationToken _cancel)
    {
        if (_event.Type == AnimationType.TileCollected) ShowHit(_tileView);
        return base.RunTileAnimation(_event, _tile, _tileView, _boardController, _cancel);
    }

    protected override Sprite? GetSprite(Tile _tile, SpriteRenderer_TileViewData _tileView, BoardController _boardController) => sprite;

    protected override Color GetColour(Tile _tile, SpriteRenderer_TileViewData _tileView, BoardController _boardController) => color;
}
