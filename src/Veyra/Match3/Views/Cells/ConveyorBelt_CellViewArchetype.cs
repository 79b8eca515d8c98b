namespace Veyra.Match3;

/// <summary>One square of a belt. Bends have their own picture, which shows a belt that comes from below and turns right.</summary>
public sealed class ConveyorBelt_CellViewArchetype : Sprite_CellViewArchetype<ConveyorBelt_Cell, ConveyorBelt_CellViewData>
{
    [Authored] Sprite? upConveyor, downConveyor, leftConveyor, rightConveyor;

    /// <summary>Without it, bends look as if the belt began there.</summary>
    [Authored] Sprite? bend;

    protected override Sprite? GetSprite(ConveyorBelt_Cell cell, ConveyorBelt_CellViewData cellView, BoardController boardController)
    {
        if (cellView.IsMoving) return cellView.SpriteRenderer?.Sprite;
        if (bend != null && FindBend(cell, boardController.BoardState) is not null) return bend;
        return cell.ConveyorDirection switch
        {
            Direction.Up => upConveyor,
            Direction.Down => downConveyor,
            Direction.Left => leftConveyor,
            Direction.Right => rightConveyor,
            _ => throw new InvalidOperationException($"Invalid conveyor direction: {cell.ConveyorDirection}"),
        };
    }

    protected override Color GetColour(ConveyorBelt_Cell cell, ConveyorBelt_CellViewData cellView, BoardController boardController) =>
        Color.White;

    protected override void OnCellCreated(ConveyorBelt_Cell cell, ConveyorBelt_CellViewData cellView, BoardController boardController)
    {
        base.OnCellCreated(cell, cellView, boardController);
        // Shown until the first tick, so that the animation's frames are ready before it moves.
        if (cellView.SpriteRenderer is { } shown && FindFrames(cell, boardController.BoardState) is { } frames) shown.Sprite = frames[0];
        if (bend == null || cellView.SpriteRenderer is not { } picture || FindBend(cell, boardController.BoardState) is not { } source)
            return;
        // Mirrored, the picture turns left; rotated, it starts where the belt comes from.
        picture.FlipX = cell.ConveyorDirection == TurnLeft(DirectionUtils.OppositeDirection(source));
        picture.Transform.LocalRotation = source switch
        {
            Direction.Right => 90,
            Direction.Up => 180,
            Direction.Left => 270,
            _ => 0,
        };
    }

    /// <summary>The side from which another belt leads here, if none does from behind.</summary>
    static Direction? FindBend(ConveyorBelt_Cell cell, BoardState board)
    {
        Direction? from = null;
        foreach (var side in DirectionUtils.Directions)
        {
            var place = DirectionUtils.AddDirection(cell.Position.XY, side);
            if (!board.Cells.Contains(place.X, place.Y)
                || board.Cells[place.X, place.Y, cell.Position.Z] is not ConveyorBelt_Cell neighbour)
                continue;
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

    // The belt moves along with its tiles: one cell, in the same time. Its pattern repeats, so a few frames are enough.

    /// <summary>The easing of belts and of the tiles on them.</summary>
    internal const Ease MoveEase = Ease.InOutQuart;

    const int SheetColumns = 4, SheetRows = 2, PatternsInCell = 2;

    readonly Dictionary<Sprite, Sprite[]> framesOfSheets = [];

    /// <summary>Sheets whose frames cover one repetition of the pattern. Without one, the belt doesn't move.</summary>
    [Authored] Sprite? upMoving, downMoving, leftMoving, rightMoving, bendMoving;

    protected override void OnCellTick(ConveyorBelt_Cell cell, ConveyorBelt_CellViewData cellView, BoardController boardController)
    {
        base.OnCellTick(cell, cellView, boardController);
        if (cell.LastMoveTick == cellView.ShownMoveTick) return;
        cellView.ShownMoveTick = cell.LastMoveTick;
        if (cellView.SpriteRenderer is { } picture && FindFrames(cell, boardController.BoardState) is { } frames)
            Move(cell, cellView, picture, frames, boardController);
    }

    protected override void OnCellDestroyed(ConveyorBelt_Cell cell, ConveyorBelt_CellViewData cellView, BoardController boardController)
    {
        cellView.ActiveTween.Kill();
        base.OnCellDestroyed(cell, cellView, boardController);
    }

    void Move(ConveyorBelt_Cell cell, ConveyorBelt_CellViewData cellView, SpriteRenderer picture, Sprite[] frames,
        BoardController boardController)
    {
        cellView.ActiveTween.Kill();
        cellView.Travel = 0;
        cellView.ActiveTween = Tween.To(() => cellView.Travel, Show, 1, AnimationSettings.ConveyorBeltMoveTime)
            .WithEase(MoveEase).WithManualSteps()
            .OnComplete(() => picture.Sprite = GetSprite(cell, cellView, boardController));

        void Show(float travel)
        {
            cellView.Travel = travel;
            picture.Sprite = frames[(int)MathF.Round(travel * PatternsInCell * frames.Length) % frames.Length];
        }
    }

    Sprite[]? FindFrames(ConveyorBelt_Cell cell, BoardState board)
    {
        var sheet = bend != null && FindBend(cell, board) is not null ? bendMoving : cell.ConveyorDirection switch
        {
            Direction.Up => upMoving,
            Direction.Down => downMoving,
            Direction.Left => leftMoving,
            _ => rightMoving,
        };
        if (sheet == null) return null;
        if (!framesOfSheets.TryGetValue(sheet, out var frames))
            framesOfSheets[sheet] = frames =
                [.. Enumerable.Range(0, SheetColumns * SheetRows).Select(step => sheet.Frame(SheetColumns, SheetRows, step))];
        return frames;
    }
}

/// <summary>The end of a belt that continues elsewhere. Drawn with the belt on its right.</summary>
public sealed class ConveyorBeltPortal_CellViewArchetype : Sprite_CellViewArchetype<Cell, SpriteRenderer_CellViewData>
{
    [Authored] Sprite? sprite;

    /// <summary>By pair number.</summary>
    [Authored] List<Color> pairColours = [];

    readonly InkedSprites inked = new();

    protected override Sprite? GetSprite(Cell cell, SpriteRenderer_CellViewData cellView, BoardController boardController) =>
        sprite == null ? null : inked.Get(sprite, pairColours, NumberOf(cell));

    protected override Color GetColour(Cell cell, SpriteRenderer_CellViewData cellView, BoardController boardController) => Color.White;

    protected override void OnCellCreated(Cell cell, SpriteRenderer_CellViewData cellView, BoardController boardController)
    {
        base.OnCellCreated(cell, cellView, boardController);
        if (cellView.SceneObject is not { } shown) return;
        var cells = boardController.BoardState.Cells;
        foreach (var step in DirectionUtils.DirectionVectors)
        {
            var place = cell.Position.XY + step;
            if (!cells.Contains(place.X, place.Y) || cells[place.X, place.Y, cell.Position.Z] is not ConveyorBelt_Cell) continue;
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

public sealed class ConveyorBelt_CellViewData : SpriteRenderer_CellViewData
{
    /// <summary>The tick of the last movement that was shown.</summary>
    public uint ShownMoveTick;

    /// <summary>How far the current movement has come, in cells.</summary>
    public float Travel;

    public bool IsMoving => ActiveTween.IsActive;
}
