namespace Veyra.Match3;

/// <summary>Asks the view to show something at a place of the board.</summary>
public struct BoardAnimationEvent(AnimationType _type, Tile? _target, Int2 _targetPos, float _animTime)
{
    public AnimationType Type = _type;
    public Tile? Target = _target;
    public Int2 TargetPos = _targetPos;

    /// <summary>In seconds; 0 when the view chooses.</summary>
    public float AnimTime = _animTime;

    public object? Data;
}
