namespace Veyra.Match3;

/// <summary>Makes electric walls. A level says whether each is on at first.</summary>
public class ElectricWall_TileFactory : TileFactory
{
    public override int StartingHealth => 1;

    public override Tile CreateTile(Int2 _position, BoardState _boardState, Match3Level.LevelTile _levelTile) =>
        new ElectricWall_Tile(TileArchetype, _position, StartingHealth, _levelTile);

    protected override string? OnValidateParameter(string _parameter, int _parameterID) =>
        ElectricWall_TileArchetype.Placement.FindFault(this, _parameterID, _parameter);
}
