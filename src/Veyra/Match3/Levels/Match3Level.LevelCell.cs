namespace Veyra.Match3;

public partial class Match3Level
{
    /// <summary>A cell as a level names it: the factory that makes it, its place and layer, and its parameters.</summary>
    public struct LevelCell : ILevelTileCell
    {
        public Int3 Position;
        public CellFactory? Cell;
        public string? Parameters;
        public CreationSource CreationSource;

        BaseFactory? ILevelTileCell.Factory { readonly get => Cell; set => Cell = (CellFactory?)value; }

        string? ILevelTileCell.ParameterString { readonly get => Parameters; set => Parameters = value; }

        public readonly T GetParameter<T>(int _index) =>
            Cell!.CellArchetype.GetParameter<T>(_index, PlacementParameters.At(Parameters, _index, Cell));

        public override readonly string ToString() => $"{Cell?.Name} - ({Position.X}, {Position.Y}, {Position.Z})";
    }
}
