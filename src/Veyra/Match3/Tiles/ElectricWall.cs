namespace Veyra.Match3;

/// <summary>A blocker that goes once every wall of its kind on the board is switched on.</summary>
public sealed class ElectricWall_Tile : Tile
{
    /// <summary>Switched on, for good.</summary>
    public bool Active;

    public ElectricWall_Tile(ITileArchetype _archetype, Int2 _position, int _health, Match3Level.LevelTile _levelTile)
        : base(_archetype, _position, _health, Int2.One, _levelTile)
    {
        // One that is made during play has no values, and begins switched off.
        if (TileParameters.Length > 0) Active = GetParameter<bool>(0);
    }

    public override int LayoutHash => base.LayoutHash * 31 + (Active ? 1 : 0);
}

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

    public override T GetParameter<T>(int _parameterIndex, string _parameterString) =>
        Placement.Read<T>(this, _parameterIndex, _parameterString);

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

/// <summary>Makes electric walls. A level says whether each is on at first.</summary>
public class ElectricWall_TileFactory : TileFactory
{
    public override int StartingHealth => 1;

    public override Tile CreateTile(Int2 _position, BoardState _boardState, Match3Level.LevelTile _levelTile) =>
        new ElectricWall_Tile(TileArchetype, _position, StartingHealth, _levelTile);

    protected override string? OnValidateParameter(string _parameter, int _parameterID) =>
        ElectricWall_TileArchetype.Placement.FindFault(this, _parameterID, _parameter);
}
