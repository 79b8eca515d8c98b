namespace Veyra.Match3;

/// <summary>Tiles that always look the same.</summary>
public sealed class SingleSprite_TileViewArchetype : Sprite_TileViewArchetype<Tile, SpriteRenderer_TileViewData>
{
    [Authored] Sprite? sprite;
    [Authored] Color color = Color.White;

    protected override Sprite? GetSprite(Tile _tile, SpriteRenderer_TileViewData _tileView, BoardController _boardController) => sprite;

    protected override Color GetColour(Tile _tile, SpriteRenderer_TileViewData _tileView, BoardController _boardController) => color;
}
