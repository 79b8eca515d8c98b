using Larkspur.Utilities;

namespace Veyra.Match3;

public partial class Tile
{
    /// <summary>What its view is showing. While it isn't None, the board doesn't come to rest.</summary>
    /// <remarks>One mark, not a count: of two requests that run at once, the first to end clears it.</remarks>
    public AnimationType AnimationType;

    Action<Tile, BoardState>? animationOnComplete;

    public bool Animating => AnimationType != AnimationType.None;

    /// <summary>Asks the view to show something. Ends when that has ended and the callback has run.</summary>
    /// <remarks>Away from the main thread nobody looks, so everything ends inside the call.</remarks>
    public Task RunAnimationAsync(TileAnimationEvent _event, Action<Tile, BoardState>? _onComplete, BoardState _boardState)
    {
        animationOnComplete = _onComplete;
        AnimationType = _event.Type;
        if (ThreadUtilities.IsEngineMainThread && _boardState.Animation.BoardView.RunAnimation(_event) is { IsCompletedSuccessfully: false } shown)
            return EndAfter(shown, _onComplete, _boardState);
        EndAnimation(_onComplete, _boardState);
        return Task.CompletedTask;
    }

    /// <inheritdoc cref="RunAnimationAsync"/>
    public void RunAnimation(TileAnimationEvent _event, Action<Tile, BoardState>? _onComplete, BoardState _boardState) =>
        RunAnimationAsync(_event, _onComplete, _boardState).Forget();

    /// <summary>Lets the board rest although the tile's view goes on moving.</summary>
    public void StopTrackingAnimation() => AnimationType = AnimationType.None;

    async Task EndAfter(Task shown, Action<Tile, BoardState>? onComplete, BoardState boardState)
    {
        await shown;
        EndAnimation(onComplete, boardState);
    }

    void EndAnimation(Action<Tile, BoardState>? onComplete, BoardState boardState)
    {
        AnimationType = AnimationType.None;
        onComplete?.Invoke(this, boardState);
    }
}
