namespace Veyra.Match3;

/// <summary>An end of a belt that goes on elsewhere. It is drawn with its belt at the right.</summary>
public sealed class ConveyorBeltPortal_CellViewArchetype : Sprite_CellViewArchetype<Cell, SpriteRenderer_CellViewData>
{
    [Authored] Sprite? sprite;

    /// <summary>By the number of the pair.</summary>
    [Authored] List<Color> pairColours = [];

    readonly InkedSprites inked = new();

    protected override Sprite? GetSprite(Cell _cell, SpriteRenderer_CellViewData _cellView, BoardController _boardController) =>
        sprite == null ? null : inked.Get(sprite, pairColours, NumberOf(_cell));

    protected override Color GetColour(Cell _cell, SpriteRenderer_CellViewData _cellView, BoardController _boardController) => Color.White;

    protected override void OnCellCreated(Cell _cell, SpriteRenderer_CellViewData _cellView, BoardController _boardController)
    {
        base.OnCellCreated(_cell, _cellView, _boardController);
        if (_cellView.SceneObject is not { } shown) return;
        var cells = _boardController.BoardState.Cells;
        foreach (var step in DirectionUtils.DirectionVectors)
        {
            var place = _cell.Position.XY + step;
            if (!cells.Contains(place.X, place.Y) || cells[place.X, place.Y, _cell.Position.Z] is not ConveyorBelt_Cell) continue;
            shown.Transform.LocalRotation = step switch { { Y: > 0 } => 270, { Y: < 0 } => 90, { X: < 0 } => 180, _ => 0 };
            return;
        }
    }

    protected override void OnUnloaded() => inked.Drop();

    static int NumberOf(Cell cell) => cell switch
    {
        ConveyorBeltTeleport_Cell teleport => teleport.ReceiverId,
        ConveyorBeltReceiver_Cell receiver => receiver.ReceiverId,
        _ => 0,
    };
}
