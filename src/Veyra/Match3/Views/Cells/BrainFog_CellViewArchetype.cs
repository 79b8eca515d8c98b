namespace Veyra.Match3;

public sealed class BrainFog_CellViewArchetype : Sprite_CellViewArchetype<BrainFog_Cell, SpriteRenderer_CellViewData>
{
    [Authored] Sprite? brainFogSprite;

    protected override Sprite? GetSprite(BrainFog_Cell _cell, SpriteRenderer_CellViewData _cellView, BoardController _boardController) =>
        _cell.FogActive ? brainFogSprite : null;

    protected override Color GetColour(BrainFog_Cell _cell, SpriteRenderer_CellViewData _cellView, BoardController _boardController) => Color.White;
}
