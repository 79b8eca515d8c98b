using Larkspur.Utilities;

namespace Veyra.Match3;

/// <summary>The standard cell: part of the floor, with one light for hits and another that shows gravity.</summary>
public class Standard_CellViewArchetype : OuterTileMap_CellViewArchetype<Cell, StandardCell_CellViewData>
{
    const int GravityOverlayOrder = 15;

    [Authored] Sprite? flashSprite;

    /// <summary>Drawn for tiles that fall down.</summary>
    [Authored] Sprite? gravitySprite;
    [Authored] float flashAlpha = 0.5f;
    [Authored] float flashDuration = 0.5f;
    [Authored] float gravityOverlayDuration = 0.5f;
    [Authored] float gravityOverlayAlpha = 0.5f;

    protected override void OnCellCreated(Cell cell, StandardCell_CellViewData cellView, BoardController boardController)
    {
        base.OnCellCreated(cell, cellView, boardController);
        if (BoardContainer is not { } container) return;
        var flash = new SceneObject("Flash Cell", container.Object);
        flash.Transform.LocalPosition = RequireBoardUI().BoardToLocalPosition(cell.Position);
        cellView.SceneObject = flash;
        cellView.SpriteRenderer = AddLight(flash, flashSprite, OrderInLayer + 1);
        cellView.GravityOverlay = AddLight(new SceneObject("Gravity Overlay", flash), gravitySprite, GravityOverlayOrder);
        UpdateGravityOverlayDirection(cell, cellView);
    }

    protected override void OnCellTileMatched(Cell cell, StandardCell_CellViewData cellView, BoardController boardController) =>
        Flash(cellView);

    protected override void OnCellPositionDamaged(Cell cell, StandardCell_CellViewData cellView, BoardController boardController) =>
        Flash(cellView);

    public void FlashGravity(Cell cell, StandardCell_CellViewData cellView)
    {
        cellView.ActiveTween.Complete();
        if (cellView.GravityOverlay is not { IsDestroyed: false } overlay) return;
        UpdateGravityOverlayDirection(cell, cellView);
        overlay.Enabled = true;
        overlay.SetAlpha(0);
        Tween sequence = new TweenSequence()
            .Append(Fade(overlay, gravityOverlayAlpha, gravityOverlayDuration / 2))
            .Append(Fade(overlay, 0, gravityOverlayDuration / 2));
        cellView.ActiveTween = sequence.OnComplete(() => overlay.Enabled = false);
    }

    /// <summary>Turns the overlay to the direction in which tiles now fall.</summary>
    public void UpdateGravityOverlayDirection(Cell cell, StandardCell_CellViewData cellView)
    {
        if (cellView.GravityOverlay is not { IsDestroyed: false } overlay) return;
        overlay.Transform.LocalRotation = DirectionUtils.GetTurnFromDown(cell.Gravity);
    }

    void Flash(StandardCell_CellViewData cellView)
    {
        cellView.ActiveTween.Complete();
        if (cellView.SpriteRenderer is not { IsDestroyed: false } light) return;
        light.Enabled = true;
        light.SetAlpha(flashAlpha);
        cellView.ActiveTween = Fade(light, 0, flashDuration).OnComplete(() => light.Enabled = false);
    }

    static Tween Fade(SpriteRenderer light, float alpha, float seconds) =>
        Tween.To(() => light.Color.a, light.SetAlpha, alpha, seconds).WithOwner(light);

    static SpriteRenderer AddLight(SceneObject at, Sprite? sprite, int order)
    {
        var light = at.AddComponent<SpriteRenderer>();
        (light.Sprite, light.SortingOrder, light.Color, light.Enabled) = (sprite, order, Color.Clear, false);
        return light;
    }
}

/// <summary>The inherited renderer lights up the cell.</summary>
public class StandardCell_CellViewData : SpriteRenderer_CellViewData
{
    /// <summary>Shows in which direction tiles fall.</summary>
    public SpriteRenderer? GravityOverlay;
}
