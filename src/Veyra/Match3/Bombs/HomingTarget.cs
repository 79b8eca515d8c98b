namespace Veyra.Match3;

/// <summary>A target that something in flight has reserved: a square, and the tile it follows if there is one.</summary>
/// <remarks>Compared by value; the tile by identity.</remarks>
public sealed class HomingTarget(Int2 _targetPos, Tile? _targetTile) : IEquatable<HomingTarget>
{
    public readonly Int2 TargetPos = _targetPos;
    public readonly Tile? TargetTile = _targetTile;

    public static bool operator ==(HomingTarget? _a, HomingTarget? _b) => _a is null ? _b is null : _a.Equals(_b);

    public static bool operator !=(HomingTarget? _a, HomingTarget? _b) => !(_a == _b);

    public bool Equals(HomingTarget? _other) => _other is not null && TargetPos == _other.TargetPos && ReferenceEquals(TargetTile, _other.TargetTile);

    public override bool Equals(object? _other) => Equals(_other as HomingTarget);

    public override int GetHashCode() => TargetTile is null ? 0 : 31 * TargetPos.GetHashCode() + TargetTile.GetHashCode();

    public override string ToString() => $"{GetType().FullName}, ({TargetPos}, target tile: {TargetTile?.ToString() ?? "NULL"})";
}
