namespace Veyra.Match3;

/// <summary>A tile that gives gems of a colour when it is hit, such as a mixing pot. Colour goals want it hit first.</summary>
public interface IColourSource
{
    TileColour SpawnColour { get; }
}
