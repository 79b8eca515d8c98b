using Larkspur.Events;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>Turn bombs: gems that have to be matched before their turns run out.</summary>
public class TurnBomb_TileArchetype : StandardColour_Base_TileArchetype<TurnBomb_Tile>
{
    /// <summary>Its colour, and the turns until it goes off.</summary>
    internal static readonly PlacementTypes Placement = new(typeof(TileColour), typeof(int));

    public override T GetParameter<T>(int _parameterIndex, string _parameterString) => Placement.Read<T>(this, _parameterIndex, _parameterString);

    protected override void OnTileTurn(TurnBomb_Tile _tile, BoardState _boardState)
    {
        _tile.RemoveTurns(1);
        bool explodes = _tile.RemainingTurns == 0;
        if (_boardState.FiresEvents)
        {
            var action = explodes ? Au_TileAction.Explode : _tile.RemainingTurns == 1 ? Au_TileAction.LastTickOnCountdown : Au_TileAction.TickOnCountdown;
            EventManager.Fire(this, new Au_Match3TileBaseEvent(Au_TileTypes.TurnBomb, action));
        }
        if (explodes) _tile.RunAnimation(new(AnimationType.TurnBombExplode, _tile), Explode, _boardState);
        else _tile.RunAnimation(new(AnimationType.TurnBombCountdown, _tile), null, _boardState);
    }

    static void Explode(Tile tile, BoardState boardState)
    {
        tile.GoalCollectable = false;
        tile.DestroyTile(boardState);
        boardState.AddTurns(-((TurnBomb_Tile)tile).TurnsRemoved);
    }
}
