namespace Veyra.Match3;

/// <summary>A blocker that goes once every wall of its kind on the board is switched on.</summary>
public sealed class ElectricWall_Tile : Tile
{
    /// <summary>Switched on, for good.</summary>
    public bool Active;

    public ElectricWall_Tile(ITileArchetype archetype, Int2 position, int health, Match3Level.LevelTile levelTile)
        : base(archetype, position, health, Int2.One, levelTile)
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
    public static void DetectAllActive(BoardState state)
    {
        foreach (var tile in state.Tiles.Items)
            if (tile is ElectricWall_Tile { Active: false }) return;
        foreach (var tile in state.Tiles.Items)
            if (tile is ElectricWall_Tile) tile.DestroyTile(state);
    }

    public override T GetParameter<T>(int parameterIndex, string parameterString) =>
        Placement.Read<T>(this, parameterIndex, parameterString);

    // The first wall of a tick looks for all of them.
    protected override void OnTileTick(ElectricWall_Tile tile, BoardState boardState)
    {
        if (boardState.CustomData.GetInt(CustomDataType.ElectricWallsChanged, 0) == 0) return;
        DetectAllActive(boardState);
        boardState.CustomData.SetInt(CustomDataType.ElectricWallsChanged, 0);
    }

    protected override void React(ElectricWall_Tile tile, BoardState boardState)
    {
        if (tile.Active) return;
        tile.Active = true;
        boardState.CustomData.SetInt(CustomDataType.ElectricWallsChanged, 1);
    }
}

/// <summary>Makes electric walls. A level says whether each is on at first.</summary>
public class ElectricWall_TileFactory : TileFactory
{
    public override int StartingHealth => 1;

    public override Tile CreateTile(Int2 position, BoardState boardState, Match3Level.LevelTile levelTile) =>
        new ElectricWall_Tile(TileArchetype, position, StartingHealth, levelTile);

    protected override string? OnValidateParameter(string parameter, int parameterID) =>
        ElectricWall_TileArchetype.Placement.FindFault(this, parameterID, parameter);
}
