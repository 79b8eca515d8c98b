using Larkspur.Utilities;

namespace Veyra.Match3;

/// <summary>Connects a board with its view, and counts the pauses that its rules make.</summary>
public sealed class BoardStateAnimation(BoardState boardState, IBoardView boardView)
{
    public readonly IBoardView BoardView = boardView;

    readonly BoardState boardState = boardState;
    int activeTasks;

    /// <summary>A pause is running, so the board isn't at rest.</summary>
    public bool HasActiveTasks => activeTasks > 0;

    /// <summary>A pause in game time, counted in frames. It ends at once on a board that isn't shown.</summary>
    public Task WaitDelay(float delaySeconds)
    {
        if (!(delaySeconds > 0)) return Task.CompletedTask;
        // While game time is stopped, no number of frames would be enough.
        float timeScale = ThreadUtilities.IsEngineMainThread && Clock.TimeScale > 0 ? Clock.TimeScale : 1;
        return WaitDelay(BoardView.AnimationSettings.ToFrameTime(delaySeconds / timeScale));
    }

    /// <inheritdoc cref="WaitDelay(float)"/>
    public Task WaitDelay(int delayFrames) =>
        delayFrames < 1 || !BoardView.AnimationsEnabled || boardState.IsCopy ? Task.CompletedTask : CountWait(delayFrames);

    async Task CountWait(int frames)
    {
        activeTasks++;
        try { await Wait.Frames(frames); }
        finally { activeTasks--; }
    }
}
