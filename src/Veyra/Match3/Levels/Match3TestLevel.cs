namespace Veyra.Match3;

/// <summary>Where a scene holds one, the game goes straight to this level instead of the player's next.</summary>
public class Match3TestLevel : Component
{
    public Match3Level? TestLevel;

    /// <summary>0 lets the level or chance choose.</summary>
    public int Seed;
}
