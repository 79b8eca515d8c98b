namespace Veyra.Match3;

// A belt runs below the tiles that it carries: one cell on, in their time. Its pattern repeats, so a few pictures of a short way do.
partial class ConveyorBelt_CellViewArchetype
{
    /// <summary>How belts and what lies on them speed up and slow down.</summary>
    internal const Ease MoveEase = Ease.InOutQuart;

    const int SheetColumns = 4, SheetRows = 2, PatternsInCell = 2;

    readonly Dictionary<Sprite, Sprite[]> framesOfSheets = [];

    /// <summary>Sheets whose frames lead from one repetition of the pattern to the next. Without one, the belt stands still.</summary>
    [Authored] Sprite? upMoving, downMoving, leftMoving, rightMoving, bendMoving;

    protected override void OnCellTick(ConveyorBelt_Cell _cell, ConveyorBelt_CellViewData _cellView, BoardController _boardController)
    {
        base.OnCellTick(_cell, _cellView, _boardController);
        if (_cell.LastMoveTick == _cellView.ShownMoveTick) return;
        _cellView.ShownMoveTick = _cell.LastMoveTick;
        if (_cellView.SpriteRenderer is { } picture && FindFrames(_cell, _boardController.BoardState) is { } frames) Move(_cell, _cellView, picture, frames, _boardController);
    }

    protected override void OnCellDestroyed(ConveyorBelt_Cell _cell, ConveyorBelt_CellViewData _cellView, BoardController _boardController)
    {
        _cellView.ActiveTween.Kill();
        base.OnCellDestroyed(_cell, _cellView, _boardController);
    }

    void Move(ConveyorBelt_Cell cell, ConveyorBelt_CellViewData cellView, SpriteRenderer picture, Sprite[] frames, BoardController boardController)
    {
        cellView.ActiveTween.Kill();
        cellView.Travel = 0;
        cellView.ActiveTween = Tween.To(() => cellView.Travel, Show, 1, AnimationSettings.ConveyorBeltMoveTime).WithEase(MoveEase).WithManualSteps()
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
            framesOfSheets[sheet] = frames = [.. Enumerable.Range(0, SheetColumns * SheetRows).Select(step => sheet.Frame(SheetColumns, SheetRows, step))];
        return frames;
    }
}
