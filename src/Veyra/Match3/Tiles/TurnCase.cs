using Larkspur.Events;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>A case that opens and closes by turns, and breaks only while it is open.</summary>
public sealed class TurnCase_Tile : Tile
{
    /// <summary>Open.</summary>
    public bool Active;

    public TurnCase_Tile(ITileArchetype _archetype, Int2 _position, int _health, Match3Level.LevelTile _entry)
        : base(_archetype, _position, _health, Int2.One, _entry) => Active = GetParameter<bool>(0);

    public override int LayoutHash => base.LayoutHash * 31 + (Active ? 1 : 0);
}

/// <summary>Turn cases: every turn opens or shuts them, and only open ones take hits.</summary>
public class TurnCase_TileArchetype : TileArchetype<TurnCase_Tile>
{
    /// <summary>Whether it is open.</summary>
    internal static readonly PlacementTypes Placement = new(typeof(bool));

    /// <summary>Stands for a case that no hit can bring forward yet: no square, and last of all.</summary>
    static readonly GoalDestroyInfo NotNow = new(new Int2(int.MaxValue, int.MaxValue), int.MaxValue);

    public override T GetParameter<T>(int _parameterIndex, string _parameterString) =>
        Placement.Read<T>(this, _parameterIndex, _parameterString);

    protected override void OnTileTurn(TurnCase_Tile _tile, BoardState _boardState)
    {
        _tile.Invincible = _tile.Active;
        _tile.Active = !_tile.Active;
        _tile.RunAnimation(new(AnimationType.TurnCaseSwap, _tile), null, _boardState);
        Fire(Au_TileAction.Turn, _boardState);
    }

    protected override void OnTileDamaged(TurnCase_Tile _tile, int _amount, BoardState _boardState)
    {
        // One that was placed closed can be hit before its first turn.
        if (!_tile.Active)
        {
            _tile.ResetHealth();
            return;
        }
        Fire(Au_TileAction.Damaged, _boardState);
        if (_tile.Health == 0) Fire(Au_TileAction.Collected, _boardState);
    }

    protected override IEnumerable<GoalDestroyInfo> GetTileGoalDestroyPositions(TurnCase_Tile _tile, BoardState _boardState)
    {
        if (_tile.Active) yield return new GoalDestroyInfo(_tile.Position, 1);
        yield return NotNow;
    }

    void Fire(Au_TileAction action, BoardState boardState)
    {
        if (boardState.FiresEvents) EventManager.Fire(this, new Au_Match3TileBaseEvent(Au_TileTypes.MakeupCase, action));
    }
}

/// <summary>Makes turn cases. A level says whether each is open at first.</summary>
public class TurnCase_TileFactory : TileFactory
{
    public override int StartingHealth => 1;

    public override Tile CreateTile(Int2 _position, BoardState _boardState, Match3Level.LevelTile _entry) =>
        new TurnCase_Tile(TileArchetype, _position, StartingHealth, _entry);

    protected override string? OnValidateParameter(string _parameter, int _parameterID) =>
        TurnCase_TileArchetype.Placement.FindFault(this, _parameterID, _parameter);
}
