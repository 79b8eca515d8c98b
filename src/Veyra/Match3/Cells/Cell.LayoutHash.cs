namespace Veyra.Match3;

public partial class Cell
{
    /// <summary>A fingerprint of its state, the same in every run.</summary>
    public virtual int LayoutHash
    {
        get
        {
            int hash = 17;
            hash = hash * 31 + Position.GetHashCode();
            hash = hash * 31 + (int)State;
            hash = hash * 31 + Health;
            hash = hash * 31 + (Removed ? 1 : 0);
            return PlacementParameters.FoldInto(hash, CellParameters);
        }
    }
}
