namespace Veyra.Match3;

/// <summary>Makes turn bombs. A level gives each its colour and its count.</summary>
public class TurnBomb_TileFactory : StandardColour_TileFactory
{
    [Authored] internal int turnsRemoved;

    public override Tile CreateTile(Int2 _position, BoardState _boardState, Match3Level.LevelTile _entry) =>
        new TurnBomb_Tile(TileArchetype, _position, StartingHealth, Colour, turnsRemoved, _entry);

    protected override string? OnValidateParameter(string _parameter, int _parameterID) =>
        TurnBomb_TileArchetype.Placement.FindFault(this, _parameterID, _parameter);
}
