namespace Veyra.Match3;

/// <summary>One end of a portal, turned to where its tiles fall. Both ends of a pair have the same colour.</summary>
/// <remarks>The template is drawn for tiles that fall to the left.</remarks>
public sealed class Portal_CellViewArchetype : Template_CellViewArchetype<Cell, SpriteRenderer_CellViewData>
{
    [Authored] bool isReceiver;

    /// <summary>By the number of the pair.</summary>
    [Authored] List<Color> pairColours = [];

    readonly InkedSprites inked = new();

    protected override void OnCellCreated(Cell _cell, SpriteRenderer_CellViewData _cellView, BoardController _boardController)
    {
        base.OnCellCreated(_cell, _cellView, _boardController);
        if (_cellView.SceneObject is not { } shown) return;
        float angle = _cell.Gravity switch
        {
            Direction.Up => 270,
            Direction.Down => 90,
            Direction.Right => 180,
            _ => 0,
        };
        shown.Transform.LocalRotation = isReceiver ? angle + 180 : angle;
        _cellView.SpriteRenderer = shown.GetComponentInChildren<SpriteRenderer>();
        if (_cellView.SpriteRenderer is { Sprite: { } drawing } picture) picture.Sprite = inked.Get(drawing, pairColours, NumberOf(_cell));
    }

    protected override void OnUnloaded() => inked.Drop();

    static int NumberOf(Cell cell) => cell switch
    {
        Portal_Cell portal => portal.ReceiverId,
        PortalReceiver_Cell receiver => receiver.ReceiverId,
        _ => 0,
    };
}
