using System.Numerics;

namespace Veyra.Match3;

/// <summary>Fog that blows away, and gathers again.</summary>
public sealed class BrainFog_CellViewArchetype : Sprite_CellViewArchetype<BrainFog_Cell, SpriteRenderer_CellViewData>
{
    const float GatheringScale = 0.3f, GatheringTime = 0.4f;

    [Authored] Sprite? brainFogSprite;

    protected override Sprite? GetSprite(BrainFog_Cell cell, SpriteRenderer_CellViewData cellView, BoardController boardController) =>
        cell.FogActive ? brainFogSprite : null;

    protected override void OnCellTick(BrainFog_Cell cell, SpriteRenderer_CellViewData cellView, BoardController boardController)
    {
        bool wasThere = cellView.SpriteRenderer is { IsDestroyed: false, Sprite: not null };
        base.OnCellTick(cell, cellView, boardController);
        if (cellView.SceneObject == null || wasThere == cell.FogActive) return;
        if (cell.FogActive) Gather(cellView, cellView.SceneObject.Transform);
        else LeavingPicture.Show(brainFogSprite, BoardContainer, cellView.SceneObject.Transform.Position, OrderInLayer);
    }

    static void Gather(SpriteRenderer_CellViewData cellView, Transform fog)
    {
        fog.LocalScale = new(GatheringScale, GatheringScale, 1);
        cellView.ActiveTween = fog.TweenScale(1, GatheringTime).WithEase(Ease.OutBack);
    }

    protected override Color GetColour(BrainFog_Cell cell, SpriteRenderer_CellViewData cellView, BoardController boardController) =>
        Color.White;
}
