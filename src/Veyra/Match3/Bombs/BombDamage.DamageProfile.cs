namespace Veyra.Match3;

partial class BombDamage
{
    /// <summary>Whether what lands on one square would hit another.</summary>
    public delegate bool DamageProfile(Int2 _bombPosition, Int2 _targetPosition);
}
