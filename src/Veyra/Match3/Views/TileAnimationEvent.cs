namespace Veyra.Match3;

/// <summary>Asks the view to animate a tile.</summary>
public struct TileAnimationEvent(AnimationType _type, Tile _tile, object? _data, Tile? _target, Int2 _targetPos, float _animTime)
{
    public Tile Tile = _tile;
    public AnimationType Type = _type;

    /// <summary>A second tile involved: the partner of a combination, or what a flight aims at.</summary>
    public Tile? Target = _target;

    public Int2 TargetPos = _targetPos;

    /// <summary>A duration in seconds that the rules choose; 0 when the view does.</summary>
    public float AnimTime = _animTime;

    /// <summary>The index of a homing bomb's flight, for requests that concern one.</summary>
    public object? Data = _data;

    public TileAnimationEvent(AnimationType _type, Tile _tile, Tile? _target = null, Int2 _targetPos = default, float _animTime = 0)
        : this(_type, _tile, null, _target, _targetPos, _animTime) { }
}
