namespace Veyra.Match3;

/// <summary>
/// All that a board knows of whoever shows it. Each request gives a task that ends when its animation does, exactly once and
/// without a failure; while animations are off, every request is finished at once.
/// </summary>
public interface IBoardView
{
    bool AnimationsEnabled { get; set; }

    IAnimationSettings AnimationSettings { get; }

    Task RunAnimation(TileAnimationEvent _request);

    Task RunAnimation(CellAnimationEvent _request);

    Task RunAnimation(BoardAnimationEvent _request);
}
