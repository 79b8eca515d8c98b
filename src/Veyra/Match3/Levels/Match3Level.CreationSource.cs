namespace Veyra.Match3;

public partial class Match3Level
{
    /// <summary>What made a piece.</summary>
    public enum CreationSource
    {
        Unknown = 0,
        Spawner = 1,
        Match = 2,
    }
}
