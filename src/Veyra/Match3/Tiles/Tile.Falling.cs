namespace Veyra.Match3;

public partial class Tile
{
    /// <summary>The last pass of its board's fall steps in which it moved.</summary>
    internal uint MovedInPass;

    /// <summary>The last fall step in which it found its way taken.</summary>
    internal uint WaitedInPass;
}
