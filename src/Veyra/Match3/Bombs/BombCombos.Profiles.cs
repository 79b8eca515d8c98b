namespace Veyra.Match3;

// Whether what lands on one square would hit another.
partial class BombCombos
{
    public static bool RadiusBombDamageProfile(Int2 _bombPosition, Int2 _position, int _radius) => BombDamage.DistanceBetween(_bombPosition, _position) <= _radius;

    public static bool HorizontalRowDamageProfile(Int2 _bombPosition, Int2 _position) => _bombPosition.Y == _position.Y;

    public static bool VerticalRowDamageProfile(Int2 _bombPosition, Int2 _position) => _bombPosition.X == _position.X;
}
