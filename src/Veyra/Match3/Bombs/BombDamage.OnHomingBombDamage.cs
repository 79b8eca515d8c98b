namespace Veyra.Match3;

partial class BombDamage
{
    /// <summary>What a homing bomb does where it lands.</summary>
    /// <param name="_spreadableCell">The cell that the flight brings along.</param>
    public delegate void OnHomingBombDamage(BoardState _boardState, Int2 _position, Cell? _spreadableCell);
}
