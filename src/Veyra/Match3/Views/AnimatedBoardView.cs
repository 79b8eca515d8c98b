namespace Veyra.Match3;

/// <summary>The view of a level that is being played: hands every request to the board's presenter.</summary>
/// <param name="_settings">Hold while the board settles, before it has a presenter.</param>
public sealed class AnimatedBoardView(IAnimationSettings? _settings = null) : IBoardView
{
    BoardUI? boardUI;

    public bool AnimationsEnabled { get; set; } = true;

    /// <exception cref="InvalidOperationException">The board has no presenter yet.</exception>
    public IAnimationSettings AnimationSettings =>
        boardUI?.ViewLibrary.AnimationSettings ?? _settings ?? throw new InvalidOperationException("boardUI has not been set on AnimatedBoardView");

    public void SetBoardUI(BoardUI _boardUI) => boardUI = _boardUI;

    public Task RunAnimation(TileAnimationEvent _request) => Run(_request, static (presenter, request) => presenter.RunAnimation(request));

    public Task RunAnimation(CellAnimationEvent _request) => Run(_request, static (presenter, request) => presenter.RunAnimation(request));

    public Task RunAnimation(BoardAnimationEvent _request) => Run(_request, static (presenter, request) => presenter.RunAnimation(request));

    Task Run<T>(T request, Func<BoardUI, T, Task> run)
    {
        if (!AnimationsEnabled || boardUI is null) return Task.CompletedTask;
        try
        {
            var animation = run(boardUI, request);
            return animation.IsCompletedSuccessfully ? Task.CompletedTask : Finish(animation);
        }
        catch (Exception error) { Report(error); }
        return Task.CompletedTask;
    }

    /// <summary>The rules never see a failure of the view: the level goes on without that animation.</summary>
    async Task Finish(Task animation)
    {
        try { await animation; }
        catch (Exception error) { Report(error); }
    }

    void Report(Exception error)
    {
        if (error is not OperationCanceledException) EngineLog.Exception(error, this);
    }
}
