using Veyra.Analytics;

namespace Veyra.Match3;

/// <summary>
/// A board's only link to its view. Each request returns a task that completes with its animation, exactly once and never with an
/// error. While animations are off, every task completes at once.
/// </summary>
public interface IBoardView
{
    bool AnimationsEnabled { get; set; }

    IAnimationSettings AnimationSettings { get; }

    Task RunAnimation(TileAnimationEvent request);

    Task RunAnimation(CellAnimationEvent request);

    Task RunAnimation(BoardAnimationEvent request);
}

/// <summary>The view of a level in play, which passes every request to the board's presenter.</summary>
/// <param name="settings">Used while the board settles, before it has a presenter.</param>
public sealed class AnimatedBoardView(IAnimationSettings? settings = null) : IBoardView
{
    BoardUI? boardUI;

    public bool AnimationsEnabled { get; set; } = true;

    /// <exception cref="InvalidOperationException">The board has no presenter yet.</exception>
    public IAnimationSettings AnimationSettings =>
        boardUI?.ViewLibrary.AnimationSettings ?? settings
            ?? throw new InvalidOperationException("boardUI has not been set on AnimatedBoardView");

    public void SetBoardUI(BoardUI boardUI) => this.boardUI = boardUI;

    public Task RunAnimation(TileAnimationEvent animation) => Run(animation, static (board, request) => board.RunAnimation(request));

    public Task RunAnimation(CellAnimationEvent animation) => Run(animation, static (board, request) => board.RunAnimation(request));

    public Task RunAnimation(BoardAnimationEvent animation) => Run(animation, static (board, request) => board.RunAnimation(request));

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

    /// <summary>The rules never see the view's errors: the level continues without that animation.</summary>
    async Task Finish(Task animation)
    {
        try { await animation; }
        catch (Exception error) { Report(error); }
    }

    void Report(Exception error)
    {
        if (error is OperationCanceledException) return;
        EngineLog.Exception(error, this);
        AnalyticsManager.ReportException(error);
    }
}

/// <summary>The view of boards that aren't shown: copies, and a new board while it settles. All animations complete at once.</summary>
public sealed class HiddenBoardView : IBoardView
{
    readonly ProxyAnimationSettings proxyAnimationSettings = new();

    public bool AnimationsEnabled { get; set; }

    public IAnimationSettings AnimationSettings => proxyAnimationSettings;

    public Task RunAnimation(TileAnimationEvent request) => Task.CompletedTask;

    public Task RunAnimation(CellAnimationEvent request) => Task.CompletedTask;

    public Task RunAnimation(BoardAnimationEvent request) => Task.CompletedTask;

    /// <summary>Timings of a board without a view: nothing takes any time.</summary>
    public sealed class ProxyAnimationSettings : IAnimationSettings
    {
        public float AIHintTime => 0;
        public float RadiusBombSpreadSpeed => 0;
        public float RowBombDamageSpreadSpeed => 0;
        public float LargeBombComboRowDelay => 0;
        public float RainbowComboReplaceTime => 0;
        public float RainbowTransitionTime => 0;
        public float RainbowComboFireTime => 0;
        public float DestroyGemShatterPFXDelay => 0;
        public float MatchedGemShatterPFXDelay => 0;
        public float LockedTileUnfreezeTime => 0;
        public float HomingBombExplodeAnimTime => 0;
        public float HomingBombPfxTime => 0;
        public float EORReplaceTime => 0;
        public float MaxEORReplaceTimePerTile => 0;
        public float PanToNextSectionDelay => 0;
        public float PanToNextSectionTime => 0;

        public int ToFrameTime(float seconds) => 0;
    }
}
