namespace Veyra.Match3;

/// <summary>Makes turn cases. A level says whether each is open at first.</summary>
public class TurnCase_TileFactory : TileFactory
{
    public override int StartingHealth => 1;

    public override Tile CreateTile(Int2 _position, BoardState _boardState, Match3Level.LevelTile _entry) =>
        new TurnCase_Tile(TileArchetype, _position, StartingHealth, _entry);

    protected override string? OnValidateParameter(string _parameter, int _parameterID) =>
        TurnCase_TileArchetype.Placement.FindFault(this, _parameterID, _parameter);
}
