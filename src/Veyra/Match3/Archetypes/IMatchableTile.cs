namespace Veyra.Match3;

/// <summary>A tile that takes part in colour matches.</summary>
public interface IMatchableTile
{
    TileColour Colour { get; }
}
