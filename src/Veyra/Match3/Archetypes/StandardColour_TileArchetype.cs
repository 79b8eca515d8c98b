namespace Veyra.Match3;

/// <summary>The coloured gems.</summary>
public class StandardColour_TileArchetype : StandardColour_Base_TileArchetype<StandardColour_Tile>;
