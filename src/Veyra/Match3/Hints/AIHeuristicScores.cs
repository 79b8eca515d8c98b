namespace Veyra.Match3;

/// <summary>Weights that a search is given and keeps. The heuristic has fixed ones of its own.</summary>
public sealed class AIHeuristicScores
{
    public float GoalScore = 10;
    public float DestroyedTilesScore = 1;
    public float CreatedHomingScore = 5;
    public float CreatedRocketsScore = 15;
    public float CreatedBombsScore = 20;
    public float CreatedRainbowsScore = 40;
}
