namespace Veyra.Match3;

/// <summary>Asks the view to animate a tile.</summary>
public struct TileAnimationEvent(AnimationType type, Tile tile, object? data, Tile? target, Int2 targetPos, float animTime)
{
    public Tile Tile = tile;
    public AnimationType Type = type;

    /// <summary>A second tile involved: the partner of a combination, or what a flight aims at.</summary>
    public Tile? Target = target;

    public Int2 TargetPos = targetPos;

    /// <summary>A duration in seconds that the rules choose; 0 when the view does.</summary>
    public float AnimTime = animTime;

    /// <summary>The index of a homing bomb's flight, for requests that concern one.</summary>
    public object? Data = data;

    public TileAnimationEvent(AnimationType _type, Tile _tile, Tile? _target = null, Int2 _targetPos = default, float _animTime = 0)
        : this(_type, _tile, null, _target, _targetPos, _animTime) { }
}
