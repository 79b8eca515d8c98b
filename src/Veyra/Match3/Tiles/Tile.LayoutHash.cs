namespace Veyra.Match3;

public partial class Tile
{
    /// <summary>A fingerprint of its state, the same in every run. Kinds fold in what they add.</summary>
    public virtual int LayoutHash
    {
        get
        {
            int hash = 17;
            hash = hash * 31 + Position.GetHashCode();
            hash = hash * 31 + (int)State;
            hash = hash * 31 + Health;
            hash = hash * 31 + (Removed ? 1 : 0);
            hash = hash * 31 + (Invincible ? 1 : 0);
            hash = hash * 31 + (Frozen ? 1 : 0);
            return PlacementParameters.FoldInto(hash, TileParameters);
        }
    }
}
