namespace Veyra.Match3;

partial struct AIMove
{
    public enum MoveType
    {
        TapTile = 0,
        SwapTiles = 1,
    }
}
