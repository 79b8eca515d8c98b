namespace Veyra.Match3;

partial class ViewLibrary
{
    public struct TileColourIcon
    {
        public TileColour Colour;
        public Sprite? Icon;
    }
}
