namespace Veyra.Match3;

public partial class Match3Level
{
    /// <summary>A wall on one side of a square.</summary>
    public struct LevelWall
    {
        public Int2 Position;
        public bool Horizontal;
    }
}
