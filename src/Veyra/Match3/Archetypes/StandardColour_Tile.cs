namespace Veyra.Match3;

/// <summary>A coloured gem: the piece that players match.</summary>
public class StandardColour_Tile(ITileArchetype archetype, Int2 position, int health, TileColour colour, Match3Level.LevelTile entry)
    : Tile(archetype, position, health, Int2.One, entry), IMatchableTile, ISelectableTile
{
    public TileColour Colour { get; set; } = colour;

    public override int LayoutHash => base.LayoutHash * 31 + (int)Colour;

    public void OnTileSelected(bool _selectionOn, BaseViewData _viewData) => _viewData.ShowSelected(_selectionOn);

    public override string ToString() => $"{base.ToString()} ({Colour})";
}
