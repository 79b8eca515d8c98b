using System.Numerics;

namespace Veyra.Match3;

/// <summary>Cells that always look the same.</summary>
public sealed class SingleSprite_CellViewArchetype : Sprite_CellViewArchetype<Cell, SpriteRenderer_CellViewData>
{
    const float UnfoldingScale = 0.2f, UnfoldingTime = 0.35f;

    [Authored] Sprite? sprite;
    [Authored] Color colour = Color.White;

    /// <summary>A cell that counts as it appears unfolds.</summary>
    public override Task RunCellAnimation(CellAnimationEvent _event, Cell _cell, SpriteRenderer_CellViewData _cellView, BoardController _boardController, CancellationToken _cancel)
    {
        if (_event.Type == AnimationType.CellCollected && _cellView.SceneObject is { IsDestroyed: false, Transform: var shown })
        {
            shown.LocalScale = new(UnfoldingScale, UnfoldingScale, 1);
            _cellView.ActiveTween = Tween.To(() => shown.LocalScale, value => shown.LocalScale = value, Vector3.One, UnfoldingTime).WithEase(Ease.OutBack).WithOwner(shown.Object);
        }
        return base.RunCellAnimation(_event, _cell, _cellView, _boardController, _cancel);
    }

    protected override Sprite? GetSprite(Cell _cell, SpriteRenderer_CellViewData _cellView, BoardController _boardController) => sprite;

    protected override Color GetColour(Cell _cell, SpriteRenderer_CellViewData _cellView, BoardController _boardController) => colour;
}
