namespace Veyra.Match3;

/// <summary>Asks the view to show something at a place of the board.</summary>
public struct BoardAnimationEvent(AnimationType type, Tile? target, Int2 targetPos, float animTime)
{
    public AnimationType Type = type;
    public Tile? Target = target;
    public Int2 TargetPos = targetPos;

    /// <summary>In seconds; 0 when the view chooses.</summary>
    public float AnimTime = animTime;

    public object? Data;
}
