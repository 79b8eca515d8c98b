namespace Veyra.Match3;

/// <summary>A blocker that disappears once all electric walls on the board are switched on.</summary>
public sealed class ElectricWall_Tile : Tile
{
    /// <summary>Whether it is switched on. It never switches off again.</summary>
    public bool Active;

    public ElectricWall_Tile(ITileArchetype archetype, Int2 position, int health, Match3Level.LevelTile levelTile)
        : base(archetype, position, health, Int2.One, levelTile)
    {
        // A wall created during play has no values, and starts switched off.
        if (TileParameters.Length > 0) Active = GetParameter<bool>(0);
    }

    public override int LayoutHash => base.LayoutHash * 31 + (Active ? 1 : 0);
}

/// <summary>Electric walls: an adjacent match or a hit switches one on. Once all are on, all are destroyed.</summary>
public class ElectricWall_TileArchetype : ReactingTileArchetype<ElectricWall_Tile>
{
    /// <summary>Whether it is switched on.</summary>
    internal static readonly PlacementTypes Placement = new(typeof(bool));

    /// <summary>Destroys all electric walls on a board if every one is on, even if they come from different assets.</summary>
    public static void DetectAllActive(BoardState state)
    {
        foreach (var tile in state.Tiles.Items)
            if (tile is ElectricWall_Tile { Active: false }) return;
        foreach (var tile in state.Tiles.Items)
            if (tile is ElectricWall_Tile) tile.DestroyTile(state);
    }

    public override T GetParameter<T>(int parameterIndex, string parameterString) =>
        Placement.Read<T>(this, parameterIndex, parameterString);

    // The first wall in a tick checks for all of them.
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

/// <summary>Creates electric walls. The level sets whether each starts switched on.</summary>
public class ElectricWall_TileFactory : TileFactory
{
    public override int StartingHealth => 1;

    public override Tile CreateTile(Int2 position, BoardState boardState, Match3Level.LevelTile levelTile) =>
        new ElectricWall_Tile(TileArchetype, position, StartingHealth, levelTile);

    protected override string? OnValidateParameter(string parameter, int parameterID) =>
        ElectricWall_TileArchetype.Placement.FindFault(this, parameterID, parameter);
}
