namespace Veyra.Match3;

/// <summary>One end of a portal, rotated to where its tiles fall. Both ends of a pair have the same colour.</summary>
/// <remarks>The template is drawn for tiles that fall to the left.</remarks>
public sealed class Portal_CellViewArchetype : Template_CellViewArchetype<Cell, SpriteRenderer_CellViewData>
{
    [Authored] bool isReceiver;

    /// <summary>By pair number.</summary>
    [Authored] List<Color> pairColours = [];

    readonly InkedSprites inked = new();

    protected override void OnCellCreated(Cell cell, SpriteRenderer_CellViewData cellView, BoardController boardController)
    {
        base.OnCellCreated(cell, cellView, boardController);
        if (cellView.SceneObject is not { } shown) return;
        float angle = cell.Gravity switch
        {
            Direction.Up => 270,
            Direction.Down => 90,
            Direction.Right => 180,
            _ => 0,
        };
        shown.Transform.LocalRotation = isReceiver ? angle + 180 : angle;
        cellView.SpriteRenderer = shown.GetComponentInChildren<SpriteRenderer>();
        if (cellView.SpriteRenderer is { Sprite: { } drawing } picture) picture.Sprite = inked.Get(drawing, pairColours, NumberOf(cell));
    }

    protected override void OnUnloaded() => inked.Drop();

    static int NumberOf(Cell cell) => cell switch
    {
        Portal_Cell portal => portal.ReceiverId,
        PortalReceiver_Cell receiver => receiver.ReceiverId,
        _ => 0,
    };
}
