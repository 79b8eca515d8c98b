namespace Veyra.Match3;

/// <summary>Electric walls: a match beside one or a hit switches it on. With the last one all of them go.</summary>
public class ElectricWall_TileArchetype : ReactingTileArchetype<ElectricWall_Tile>
{
    /// <summary>Whether it is switched on.</summary>
    internal static readonly PlacementTypes Placement = new(typeof(bool));

    /// <summary>Destroys all walls of a board, if every one is on. Walls of different assets belong together.</summary>
    public static void DetectAllActive(BoardState _state)
    {
        foreach (var tile in _state.Tiles.Items)
            if (tile is ElectricWall_Tile { Active: false }) return;
        foreach (var tile in _state.Tiles.Items)
            if (tile is ElectricWall_Tile) tile.DestroyTile(_state);
    }

    public override T GetParameter<T>(int _parameterIndex, string _parameterString) => Placement.Read<T>(this, _parameterIndex, _parameterString);

    // The first wall of a tick looks for all of them.
    protected override void OnTileTick(ElectricWall_Tile _tile, BoardState _boardState)
    {
        if (_boardState.CustomData.GetInt(CustomDataType.ElectricWallsChanged, 0) == 0) return;
        DetectAllActive(_boardState);
        _boardState.CustomData.SetInt(CustomDataType.ElectricWallsChanged, 0);
    }

    protected override void React(ElectricWall_Tile _tile, BoardState _boardState)
    {
        if (_tile.Active) return;
        _tile.Active = true;
        _boardState.CustomData.SetInt(CustomDataType.ElectricWallsChanged, 1);
    }
}
