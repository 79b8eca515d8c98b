using System.Numerics;

namespace Veyra.Match3;

/// <summary>Fog that blows away, and gathers again.</summary>
public sealed class BrainFog_CellViewArchetype : Sprite_CellViewArchetype<BrainFog_Cell, SpriteRenderer_CellViewData>
{
    const float GatheringScale = 0.3f, GatheringTime = 0.4f;

    [Authored] Sprite? brainFogSprite;

    protected override Sprite? GetSprite(BrainFog_Cell _cell, SpriteRenderer_CellViewData _cellView, BoardController _boardController) =>
        _cell.FogActive ? brainFogSprite : null;

    protected override void OnCellTick(BrainFog_Cell _cell, SpriteRenderer_CellViewData _cellView, BoardController _boardController)
    {
        bool wasThere = _cellView.SpriteRenderer is { IsDestroyed: false, Sprite: not null };
        base.OnCellTick(_cell, _cellView, _boardController);
        if (_cellView.SceneObject == null || wasThere == _cell.FogActive) return;
        if (_cell.FogActive) Gather(_cellView, _cellView.SceneObject.Transform);
        else LeavingPicture.Show(brainFogSprite, BoardContainer, _cellView.SceneObject.Transform.Position, OrderInLayer);
    }

    static void Gather(SpriteRenderer_CellViewData cellView, Transform fog)
    {
        fog.LocalScale = new(GatheringScale, GatheringScale, 1);
        cellView.ActiveTween = fog.TweenScale(1, GatheringTime).WithEase(Ease.OutBack);
    }

    protected override Color GetColour(BrainFog_Cell _cell, SpriteRenderer_CellViewData _cellView, BoardController _boardController) =>
        Color.White;
}
