namespace Veyra.Match3;

public partial class Cell
{
    /// <summary>What its view is showing. While it isn't None, the board doesn't come to rest.</summary>
    public AnimationType AnimationType { get; private set; }

    Action<Cell>? animationOnComplete;

    public bool Animating => AnimationType != AnimationType.None;

    /// <summary>Asks the view to show something; the callback runs when that has ended.</summary>
    public void RunAnimation(CellAnimationEvent _event, Action<Cell>? _onComplete, BoardState _boardState)
    {
        animationOnComplete = _onComplete;
        AnimationType = _event.Type;
        _boardState.NoteCellChange();
        var shown = _boardState.Animation.BoardView.RunAnimation(_event);
        if (shown.IsCompletedSuccessfully) EndAnimation(_onComplete);
        else EndAfter(shown, _onComplete).Forget();
    }

    async Task EndAfter(Task shown, Action<Cell>? onComplete)
    {
        await shown;
        EndAnimation(onComplete);
    }

    void EndAnimation(Action<Cell>? onComplete)
    {
        AnimationType = AnimationType.None;
        onComplete?.Invoke(this);
    }
}
