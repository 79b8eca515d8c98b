namespace Veyra.Match3;

/// <summary>Cells that show how much they have suffered.</summary>
public sealed partial class HealthSprite_CellViewArchetype : Sprite_CellViewArchetype<Cell, SpriteRenderer_CellViewData>
{
    /// <summary>The first one that reaches the cell's health counts.</summary>
    [Authored] List<HealthSprite> healthSprites = [];

    protected override Sprite? GetSprite(Cell _cell, SpriteRenderer_CellViewData _cellView, BoardController _boardController)
    {
        foreach (var entry in healthSprites)
            if (entry.Health >= _cell.Health) return entry.Sprite;
        throw new InvalidOperationException($"No health sprite found for cell with health: {_cell.Health} on view archetype: {Name}");
    }

    protected override Color GetColour(Cell _cell, SpriteRenderer_CellViewData _cellView, BoardController _boardController) => Color.White;
}
