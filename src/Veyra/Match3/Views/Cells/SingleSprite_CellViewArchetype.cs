using System.Numerics;

namespace Veyra.Match3;

/// <summary>Cells that always look the same.</summary>
public sealed class SingleSprite_CellViewArchetype : Sprite_CellViewArchetype<Cell, SpriteRenderer_CellViewData>
{
    const float UnfoldingScale = 0.2f, UnfoldingTime = 0.35f;

    [Authored] Sprite? sprite;
    [Authored] Color colour = Color.White;

    /// <summary>Makes a cell unfold if it counts for a goal as it appears.</summary>
    public override Task RunCellAnimation(CellAnimationEvent e, Cell cell, SpriteRenderer_CellViewData cellView,
        BoardController boardController, CancellationToken cancel)
    {
        if (e.Type == AnimationType.CellCollected && cellView.SceneObject is { IsDestroyed: false, Transform: var shown })
        {
            shown.LocalScale = new(UnfoldingScale, UnfoldingScale, 1);
            cellView.ActiveTween = shown.TweenScale(1, UnfoldingTime).WithEase(Ease.OutBack);
        }
        return base.RunCellAnimation(e, cell, cellView, boardController, cancel);
    }

    protected override Sprite? GetSprite(Cell cell, SpriteRenderer_CellViewData cellView, BoardController boardController) => sprite;

    protected override Color GetColour(Cell cell, SpriteRenderer_CellViewData cellView, BoardController boardController) => colour;
}

/// <summary>Cells that show how damaged they are.</summary>
public sealed class HealthSprite_CellViewArchetype : Sprite_CellViewArchetype<Cell, SpriteRenderer_CellViewData>
{
    /// <summary>The first entry with at least the cell's health is used.</summary>
    [Authored] List<HealthSprite> healthSprites = [];

    protected override Sprite? GetSprite(Cell cell, SpriteRenderer_CellViewData cellView, BoardController boardController)
    {
        foreach (var entry in healthSprites)
            if (entry.Health >= cell.Health) return entry.Sprite;
        throw new InvalidOperationException($"No health sprite found for cell with health: {cell.Health} on view archetype: {Name}");
    }

    protected override Color GetColour(Cell cell, SpriteRenderer_CellViewData cellView, BoardController boardController) => Color.White;

    /// <summary>A picture, and the highest health that it shows.</summary>
    public struct HealthSprite
    {
        public int Health;
        public Sprite? Sprite;
    }
}

/// <summary>Cells that cover several squares.</summary>
public class SizeSprite_CellViewArchetype : Sprite_CellViewArchetype<Cell, SpriteRenderer_CellViewData>
{
    [Authored] List<SizeSprite> sizeSprites = [];

    protected override Sprite? GetSprite(Cell cell, SpriteRenderer_CellViewData cellView, BoardController boardController)
    {
        foreach (var entry in sizeSprites)
            if (entry.Size == cell.Size) return entry.Sprite;
        throw new InvalidOperationException($"No sprite found for cell of size: {cell.Size}");
    }

    protected override Color GetColour(Cell cell, SpriteRenderer_CellViewData cellView, BoardController boardController) => Color.White;

    /// <summary>The picture for cells of one size.</summary>
    public struct SizeSprite
    {
        public Int2 Size;
        public Sprite? Sprite;
    }
}

/// <summary>Cells that always look the same, in one tile map.</summary>
public sealed class SingleTile_CellViewArchetype : TileMap_CellViewArchetype<Cell, CellViewData>
{
    [Authored] Sprite? tile;

    protected override Sprite? GetTile(Cell cell, CellViewData cellView) => tile;
}
