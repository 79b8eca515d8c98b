namespace Veyra.Match3;

/// <summary>A box that only matches of its own colour damage.</summary>
public sealed class ColouredBox_Tile : Tile
{
    public readonly TileColour BoxColour;

    /// <param name="_levelTile">Gives the colour and the health. Neither has a default.</param>
    public ColouredBox_Tile(ITileArchetype _archetype, Int2 _position, int _health, Int2 _size, Match3Level.LevelTile _levelTile)
        : base(_archetype, _position, _health, _size, _levelTile)
    {
        BoxColour = _levelTile.GetParameter<TileColour>(0);
        Health = _levelTile.GetParameter<int>(1);
    }
}
