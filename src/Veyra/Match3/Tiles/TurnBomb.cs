using Larkspur.Events;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>A gem that counts down with every turn, and takes away turns at zero.</summary>
public sealed class TurnBomb_Tile : StandardColour_Tile
{
    /// <summary>How many turns are left until it explodes. If it starts at 0, it never does.</summary>
    public int RemainingTurns { get; private set; }

    /// <summary>How many turns the player loses when it explodes.</summary>
    public readonly int TurnsRemoved;

    public TurnBomb_Tile(ITileArchetype archetype, Int2 position, int health, TileColour colour, int turnsRemoved,
        Match3Level.LevelTile entry)
        : base(archetype, position, health, colour, entry)
    {
        Colour = GetParameter<TileColour>(0);
        RemainingTurns = GetParameter<int>(1);
        TurnsRemoved = turnsRemoved;
    }

    public override int LayoutHash => base.LayoutHash * 31 + RemainingTurns;

    /// <summary>Counts down, unless the bomb is already leaving the board.</summary>
    public void RemoveTurns(int number)
    {
        if (!Removed && State is not (TileState.Matched or TileState.Destroyed)) RemainingTurns -= number;
    }
}

/// <summary>Turn bombs: gems that have to be matched before their turns run out.</summary>
public class TurnBomb_TileArchetype : StandardColour_Base_TileArchetype<TurnBomb_Tile>
{
    /// <summary>Its colour, and the turns until it explodes.</summary>
    internal static readonly PlacementTypes Placement = new(typeof(TileColour), typeof(int));

    public override T GetParameter<T>(int parameterIndex, string parameterString) =>
        Placement.Read<T>(this, parameterIndex, parameterString);

    protected override void OnTileTurn(TurnBomb_Tile tile, BoardState boardState)
    {
        tile.RemoveTurns(1);
        bool explodes = tile.RemainingTurns == 0;
        if (boardState.FiresEvents)
        {
            var tick = tile.RemainingTurns == 1 ? Au_TileAction.LastTickOnCountdown : Au_TileAction.TickOnCountdown;
            var action = explodes ? Au_TileAction.Explode : tick;
            EventManager.Fire(this, new Au_Match3TileBaseEvent(Au_TileTypes.TurnBomb, action));
        }
        if (explodes) tile.RunAnimation(new(AnimationType.TurnBombExplode, tile), Explode, boardState);
        else tile.RunAnimation(new(AnimationType.TurnBombCountdown, tile), null, boardState);
    }

    static void Explode(Tile tile, BoardState boardState)
    {
        tile.GoalCollectable = false;
        tile.DestroyTile(boardState);
        boardState.AddTurns(-((TurnBomb_Tile)tile).TurnsRemoved);
    }
}

/// <summary>Creates turn bombs. The level sets each one's colour and countdown.</summary>
public class TurnBomb_TileFactory : StandardColour_TileFactory
{
    [Authored] internal int turnsRemoved;

    public override Tile CreateTile(Int2 position, BoardState boardState, Match3Level.LevelTile entry) =>
        new TurnBomb_Tile(TileArchetype, position, StartingHealth, Colour, turnsRemoved, entry);

    protected override string? OnValidateParameter(string parameter, int parameterID) =>
        TurnBomb_TileArchetype.Placement.FindFault(this, parameterID, parameter);
}
