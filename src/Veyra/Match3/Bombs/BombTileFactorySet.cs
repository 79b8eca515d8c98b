namespace Veyra.Match3;

/// <summary>The makers of all bombs, for combinations that create some.</summary>
public struct BombTileFactorySet
{
    public TileFactory? HomingBombFactory;
    public TileFactory? LargeBombFactory;
    public TileFactory? HorizontalRowBombFactory;
    public TileFactory? VerticalRowBombFactory;
    public TileFactory? RainbowBombFactory;
}
