namespace Veyra.Match3;

public partial class Match3Level
{
    /// <summary>A colour that a level uses, with its weight among those that spawn.</summary>
    public struct AvailableColour
    {
        public TileColour Colour;
        public float AmountAvailable;
    }
}
