namespace Veyra.Match3;

/// <summary>A coloured gem: the piece that players match.</summary>
public class StandardColour_Tile(ITileArchetype _archetype, Int2 _position, int _health, TileColour _colour, Match3Level.LevelTile _entry)
    : Tile(_archetype, _position, _health, Int2.One, _entry), IMatchableTile, ISelectableTile
{
    public TileColour Colour { get; set; } = _colour;

    public override int LayoutHash => base.LayoutHash * 31 + (int)Colour;

    public void OnTileSelected(bool _selectionOn, BaseViewData _viewData) => _viewData.ShowSelected(_selectionOn);

    public override string ToString() => $"{base.ToString()} ({Colour})";
}
