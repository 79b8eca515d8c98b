namespace Veyra.Match3;

public partial class Match3Level
{
    /// <summary>A tile as a level names it: the factory that makes it, its place and its parameters.</summary>
    public struct LevelTile : ILevelTileCell
    {
        public Int2 Position;
        public TileFactory? Tile;
        public string? Parameters;
        public CreationSource CreationSource;

        BaseFactory? ILevelTileCell.Factory { readonly get => Tile; set => Tile = (TileFactory?)value; }

        string? ILevelTileCell.ParameterString { readonly get => Parameters; set => Parameters = value; }

        public readonly T GetParameter<T>(int _index)
        {
            // Fails for the empty entry of a tile that is made during play.
            string value = PlacementParameters.At(Parameters, _index, Tile);
            return Tile!.TileArchetype.GetParameter<T>(_index, value);
        }

        public override readonly string ToString() => $"{Tile?.Name} - ({Position.X}, {Position.Y})";
    }
}
