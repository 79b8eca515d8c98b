namespace Veyra.Match3;

partial class BombDamage
{
    /// <summary>A round blast that spreads ring by ring. What stops damage shields the squares behind it.</summary>
    /// <param name="_spreadableCell">A cell that the blast brings along; without one it takes up the first that it meets.</param>
    public static Task DamageRadiusTiles(Int2 _bombTilePos, int _radius, BoardState _boardState, Cell? _spreadableCell) =>
        new RadiusBlast(_bombTilePos, _radius, _boardState, _spreadableCell).Run();

    internal static float DistanceBetween(Int2 first, Int2 second)
    {
        float x = first.X - second.X, y = first.Y - second.Y;
        return MathF.Sqrt(x * x + y * y);
    }
}
