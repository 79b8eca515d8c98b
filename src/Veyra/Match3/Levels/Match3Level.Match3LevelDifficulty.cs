namespace Veyra.Match3;

partial class Match3Level
{
    /// <summary>How hard a level is said to be.</summary>
    public enum Match3LevelDifficulty
    {
        unset = 0,
        normal = 1,
        hard = 2,
        superHard = 3,
    }
}
