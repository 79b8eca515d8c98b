using System.Numerics;

namespace Veyra.Match3;

/// <summary>The way of a piece that leaves the board: it pops up to one side, bulges late to either, and speeds up towards its end.</summary>
readonly struct FlyoutArc
{
    readonly Vector2 start, way, side;
    readonly float popUp, arc, power;

    public FlyoutArc(Vector2 start, Vector2 end, GoalFlyoutAnimationSettings settings)
    {
        (this.start, way) = (start, end - start);
        side = way == Vector2.Zero ? way : Vector2.Normalize(new(way.Y, -way.X));
        popUp = Chance.Range(settings.MinPopUpDistance, settings.MaxPopUpDistance);
        arc = Chance.Range(-settings.MaxArcLength, settings.MaxArcLength);
        Turn = Chance.Range(-settings.MaxRotation, settings.MaxRotation);
        Seconds = Chance.Range(settings.MinFlyoutTime, settings.MaxFlyoutTime);
        power = settings.MoveToIconEaseInPower;
    }

    /// <summary>How far it turns on the way, in degrees.</summary>
    public float Turn { get; }

    public float Seconds { get; }

    /// <param name="t">From 0 to 1.</param>
    public Vector2 At(float t) => start + way * Math.Clamp(MathF.Pow(t, power), 0, 1) + side * (popUp * MathF.Sin(t * MathF.PI) + arc * MathF.Sin(t * t * t * MathF.PI));
}
