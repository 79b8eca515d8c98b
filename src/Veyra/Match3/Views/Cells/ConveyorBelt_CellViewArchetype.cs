namespace Veyra.Match3;

/// <summary>One square of a belt. Where a belt bends, it has a picture of its own, which is drawn from below to the right.</summary>
public sealed partial class ConveyorBelt_CellViewArchetype : Sprite_CellViewArchetype<ConveyorBelt_Cell, ConveyorBelt_CellViewData>
{
    [Authored] Sprite? upConveyor, downConveyor, leftConveyor, rightConveyor;

    /// <summary>Without it, bends look as if the belt began there.</summary>
    [Authored] Sprite? bend;

    protected override Sprite? GetSprite(ConveyorBelt_Cell _cell, ConveyorBelt_CellViewData _cellView, BoardController _boardController)
    {
        if (_cellView.IsMoving) return _cellView.SpriteRenderer?.Sprite;
        if (bend != null && FindBend(_cell, _boardController.BoardState) is not null) return bend;
        return _cell.ConveyorDirection switch
        {
            Direction.Up => upConveyor,
            Direction.Down => downConveyor,
            Direction.Left => leftConveyor,
            Direction.Right => rightConveyor,
            _ => throw new InvalidOperationException($"Invalid conveyor direction: {_cell.ConveyorDirection}"),
        };
    }

    protected override Color GetColour(ConveyorBelt_Cell _cell, ConveyorBelt_CellViewData _cellView, BoardController _boardController) => Color.White;

    protected override void OnCellCreated(ConveyorBelt_Cell _cell, ConveyorBelt_CellViewData _cellView, BoardController _boardController)
    {
        base.OnCellCreated(_cell, _cellView, _boardController);
        // Until the first tick, so that the pictures of its movement are ready before it moves.
        if (_cellView.SpriteRenderer is { } shown && FindFrames(_cell, _boardController.BoardState) is { } frames) shown.Sprite = frames[0];
        if (bend == null || _cellView.SpriteRenderer is not { } picture || FindBend(_cell, _boardController.BoardState) is not { } source) return;
        // Mirrored, the picture leads from below to the left; turned, from wherever the belt comes.
        picture.FlipX = _cell.ConveyorDirection == TurnLeft(DirectionUtils.OppositeDirection(source));
        picture.Transform.LocalRotation = source switch
        {
            Direction.Right => 90,
            Direction.Up => 180,
            Direction.Left => 270,
            _ => 0,
        };
    }

    /// <summary>The side from which the only belt comes that runs in here, if that isn't the one behind.</summary>
    static Direction? FindBend(ConveyorBelt_Cell cell, BoardState board)
    {
        Direction? from = null;
        foreach (var side in DirectionUtils.Directions)
        {
            var place = DirectionUtils.AddDirection(cell.Position.XY, side);
            if (!board.Cells.Contains(place.X, place.Y) || board.Cells[place.X, place.Y, cell.Position.Z] is not ConveyorBelt_Cell neighbour) continue;
            if (DirectionUtils.AddDirection(place, neighbour.ConveyorDirection) != cell.Position.XY) continue;
            if (side == DirectionUtils.OppositeDirection(cell.ConveyorDirection)) return null;
            from = side;
        }
        return from;
    }

    static Direction TurnLeft(Direction direction) => direction switch
    {
        Direction.Up => Direction.Left,
        Direction.Left => Direction.Down,
        Direction.Down => Direction.Right,
        _ => Direction.Up,
    };
}
