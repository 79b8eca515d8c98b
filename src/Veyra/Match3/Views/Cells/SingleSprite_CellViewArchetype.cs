namespace Veyra.Match3;

/// <summary>Cells that always look the same.</summary>
public sealed class SingleSprite_CellViewArchetype : Sprite_CellViewArchetype<Cell, SpriteRenderer_CellViewData>
{
    [Authored] Sprite? sprite;
    [Authored] Color colour = Color.White;

    protected override Sprite? GetSprite(Cell _cell, SpriteRenderer_CellViewData _cellView, BoardController _boardController) => sprite;

    protected override Color GetColour(Cell _cell, SpriteRenderer_CellViewData _cellView, BoardController _boardController) => colour;
}
