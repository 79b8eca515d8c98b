namespace Veyra.Match3;

/// <summary>A gem that counts the player's turns down and takes some away at zero.</summary>
public sealed class TurnBomb_Tile : StandardColour_Tile
{
    /// <summary>Turns left before it goes off. One that begins at 0 never does.</summary>
    public int RemainingTurns { get; private set; }

    /// <summary>Turns that the player loses when it goes off.</summary>
    public readonly int TurnsRemoved;

    public TurnBomb_Tile(ITileArchetype _archetype, Int2 _position, int _health, TileColour _colour, int _turnsRemoved, Match3Level.LevelTile _entry)
        : base(_archetype, _position, _health, _colour, _entry)
    {
        Colour = GetParameter<TileColour>(0);
        RemainingTurns = GetParameter<int>(1);
        TurnsRemoved = _turnsRemoved;
    }

    public override int LayoutHash => base.LayoutHash * 31 + RemainingTurns;

    /// <summary>Counts down, unless the bomb is on its way off the board.</summary>
    public void RemoveTurns(int _number)
    {
        if (!Removed && State is not (TileState.Matched or TileState.Destroyed)) RemainingTurns -= _number;
    }
}
