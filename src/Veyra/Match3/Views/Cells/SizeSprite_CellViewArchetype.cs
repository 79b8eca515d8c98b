namespace Veyra.Match3;

/// <summary>Cells that reach over several squares.</summary>
public partial class SizeSprite_CellViewArchetype : Sprite_CellViewArchetype<Cell, SpriteRenderer_CellViewData>
{
    [Authored] List<SizeSprite> sizeSprites = [];

    protected override Sprite? GetSprite(Cell _cell, SpriteRenderer_CellViewData _cellView, BoardController _boardController)
    {
        foreach (var entry in sizeSprites)
            if (entry.Size == _cell.Size) return entry.Sprite;
        throw new InvalidOperationException($"No sprite found for cell of size: {_cell.Size}");
    }

    protected override Color GetColour(Cell _cell, SpriteRenderer_CellViewData _cellView, BoardController _boardController) => Color.White;
}
