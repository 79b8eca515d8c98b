using Larkspur.Events;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>A case that opens or closes with every turn, and breaks only while open.</summary>
public sealed class TurnCase_Tile : Tile
{
    /// <summary>Whether it is open.</summary>
    public bool Active;

    public TurnCase_Tile(ITileArchetype archetype, Int2 position, int health, Match3Level.LevelTile entry)
        : base(archetype, position, health, Int2.One, entry) => Active = GetParameter<bool>(0);

    public override int LayoutHash => base.LayoutHash * 31 + (Active ? 1 : 0);
}

/// <summary>Turn cases: every turn opens or shuts them, and only open ones take hits.</summary>
public class TurnCase_TileArchetype : TileArchetype<TurnCase_Tile>
{
    /// <summary>Whether it is open.</summary>
    internal static readonly PlacementTypes Placement = new(typeof(bool));

    /// <summary>Stands for a case that can't be damaged yet: no square, and last in order.</summary>
    static readonly GoalDestroyInfo NotNow = new(new Int2(int.MaxValue, int.MaxValue), int.MaxValue);

    public override T GetParameter<T>(int parameterIndex, string parameterString) =>
        Placement.Read<T>(this, parameterIndex, parameterString);

    protected override void OnTileTurn(TurnCase_Tile tile, BoardState boardState)
    {
        tile.Invincible = tile.Active;
        tile.Active = !tile.Active;
        tile.RunAnimation(new(AnimationType.TurnCaseSwap, tile), null, boardState);
        Fire(Au_TileAction.Turn, boardState);
    }

    protected override void OnTileDamaged(TurnCase_Tile tile, int amount, BoardState boardState)
    {
        // One that was placed closed can be hit before its first turn.
        if (!tile.Active)
        {
            tile.ResetHealth();
            return;
        }
        Fire(Au_TileAction.Damaged, boardState);
        if (tile.Health == 0) Fire(Au_TileAction.Collected, boardState);
    }

    protected override IEnumerable<GoalDestroyInfo> GetTileGoalDestroyPositions(TurnCase_Tile tile, BoardState boardState)
    {
        if (tile.Active) yield return new GoalDestroyInfo(tile.Position, 1);
        yield return NotNow;
    }

    void Fire(Au_TileAction action, BoardState boardState)
    {
        if (boardState.FiresEvents) EventManager.Fire(this, new Au_Match3TileBaseEvent(Au_TileTypes.MakeupCase, action));
    }
}

/// <summary>Creates turn cases. The level sets whether each starts open.</summary>
public class TurnCase_TileFactory : TileFactory
{
    public override int StartingHealth => 1;

    public override Tile CreateTile(Int2 position, BoardState boardState, Match3Level.LevelTile entry) =>
        new TurnCase_Tile(TileArchetype, position, StartingHealth, entry);

    protected override string? OnValidateParameter(string parameter, int parameterID) =>
        TurnCase_TileArchetype.Placement.FindFault(this, parameterID, parameter);
}
