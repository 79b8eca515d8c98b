namespace Veyra.Match3;

/// <summary>The view of boards that nobody sees: copies, and a new board while it settles. All is shown at once.</summary>
public sealed partial class HiddenBoardView : IBoardView
{
    readonly ProxyAnimationSettings proxyAnimationSettings = new();

    public bool AnimationsEnabled { get; set; }

    public IAnimationSettings AnimationSettings => proxyAnimationSettings;

    public Task RunAnimation(TileAnimationEvent _request) => Task.CompletedTask;

    public Task RunAnimation(CellAnimationEvent _request) => Task.CompletedTask;

    public Task RunAnimation(BoardAnimationEvent _request) => Task.CompletedTask;
}
