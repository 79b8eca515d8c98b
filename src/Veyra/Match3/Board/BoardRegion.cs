namespace Veyra.Match3;

/// <summary>A set of squares: relative points, moved together by an offset.</summary>
public struct BoardRegion(Int2[]? _points, Int2 _offset)
{
    public Int2[]? Points = _points;
    public Int2 Offset = _offset;

    public readonly bool ContainsPoint(Int2 _point)
    {
        if (Points is null) return false;
        var relative = _point - Offset;
        foreach (var point in Points)
            if (point == relative) return true;
        return false;
    }

    public override readonly string ToString() =>
        Points is { Length: > 0 } ? string.Join(", ", Points.Select(point => $"({point.X}, {point.Y})")) : "()";
}
