using Veyra.Match3;

namespace Veyra.Tests.Match3.Tiles;

/// <summary>Keeps some kinds of animation running until the test ends them, and finishes all others at once.</summary>
sealed class SlowView(params AnimationType[] slow) : IBoardView
{
    readonly List<TaskCompletionSource> running = [];

    public bool AnimationsEnabled { get; set; } = true;

    public IAnimationSettings AnimationSettings { get; } = new HiddenBoardView().AnimationSettings;

    public int Running => running.Count;

    public Task RunAnimation(TileAnimationEvent request)
    {
        if (!slow.Contains(request.Type)) return Task.CompletedTask;
        running.Add(new TaskCompletionSource());
        return running[^1].Task;
    }

    public Task RunAnimation(CellAnimationEvent request) => Task.CompletedTask;

    public Task RunAnimation(BoardAnimationEvent request) => Task.CompletedTask;

    /// <summary>Ends all running animations, in order.</summary>
    public void End()
    {
        var ended = running.ToArray();
        running.Clear();
        foreach (var request in ended) request.SetResult();
    }
}
