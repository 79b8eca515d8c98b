namespace Veyra.Match3;

public sealed class ElectricWall_TileViewArchetype : Sprite_TileViewArchetype<ElectricWall_Tile, SpriteRenderer_TileViewData>
{
    [Authored] Sprite? activeSprite, inactiveSprite;

    protected override Sprite? GetSprite(ElectricWall_Tile tile, SpriteRenderer_TileViewData tileView,
        BoardController boardController) =>
        tile.Active ? activeSprite : inactiveSprite;

    protected override Color GetColour(ElectricWall_Tile tile, SpriteRenderer_TileViewData tileView, BoardController boardController) =>
        Color.White;

    protected override void OnTileTick(ElectricWall_Tile tile, SpriteRenderer_TileViewData tileView, BoardController boardController)
    {
        bool hasChanged = tile.Active && tileView.SpriteRenderer is { IsDestroyed: false } picture && picture.Sprite == inactiveSprite;
        base.OnTileTick(tile, tileView, boardController);
        if (hasChanged) ShowHit(tileView);
    }
}
