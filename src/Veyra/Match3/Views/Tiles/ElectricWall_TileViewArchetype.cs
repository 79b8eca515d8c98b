namespace Veyra.Match3;

public sealed class ElectricWall_TileViewArchetype : Sprite_TileViewArchetype<ElectricWall_Tile, SpriteRenderer_TileViewData>
{
    [Authored] Sprite? activeSprite, inactiveSprite;

    protected override Sprite? GetSprite(ElectricWall_Tile _tile, SpriteRenderer_TileViewData _tileView,
        BoardController _boardController) =>
        _tile.Active ? activeSprite : inactiveSprite;

    protected override Color GetColour(ElectricWall_Tile _tile, SpriteRenderer_TileViewData _tileView, BoardController _boardController) =>
        Color.White;

    protected override void OnTileTick(ElectricWall_Tile _tile, SpriteRenderer_TileViewData _tileView, BoardController _boardController)
    {
        bool hasChanged = _tile.Active && _tileView.SpriteRenderer is { IsDestroyed: false } picture && picture.Sprite == inactiveSprite;
        base.OnTileTick(_tile, _tileView, _boardController);
        if (hasChanged) ShowHit(_tileView);
    }
}
