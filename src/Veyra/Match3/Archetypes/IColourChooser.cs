namespace Veyra.Match3;

/// <summary>A kind of gems that choose their colour when they are swapped. Whoever seeks moves asks for it beforehand.</summary>
public interface IColourChooser
{
    /// <summary>The match that a gem would make where it stands now. The gem stays as it is.</summary>
    TileMatch? FindBestMatch(Tile _tile, BoardState _boardState);
}
