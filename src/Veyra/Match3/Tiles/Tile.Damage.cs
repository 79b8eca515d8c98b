using Veyra.Events;
using Larkspur.Events;

namespace Veyra.Match3;

public partial class Tile
{
    /// <summary>Hits the tile. A kind that survives restores its health in its own step, before the test for destruction.</summary>
    /// <param name="_damageSource">The square from which the hit came.</param>
    public void Damage(int _amount, BoardState? _boardState, Int2? _damageSource = null)
    {
        if (_boardState is null || !TileArchetype.TakesDamage || Removed || Invincible || State is TileState.Matched or TileState.Destroyed) return;
        Health -= _amount;
        TileArchetype.OnDamaged(this, _amount, _boardState);
        _boardState.OnTileDamaged(this);
        // While a rainbow bomb's effect runs, rainbow bombs stay for it.
        if (_boardState.RainbowBombActive && this is Bomb_Tile { BombType: BombType.Rainbow }) return;
        if (Health < 1)
        {
            Announce(_boardState, TileArchetype.OnDestroyedEvent, TileArchetype.CollectGoalWhenRemoved);
            DestroyTile(_boardState, _damageSource);
        }
        else Announce(_boardState, TileArchetype.OnDamagedEvent, TileArchetype.CollectGoalWhenDamaged);
    }

    /// <summary>Destroys the tile, once. It stays on the board until a later tick in which it no longer animates.</summary>
    public void DestroyTile(BoardState _boardState, Int2? _damageSource = null)
    {
        if (State == TileState.Destroyed) return;
        State = TileState.Destroyed;
        DestroyedTick = _boardState.TickCount;
        TileArchetype.OnDestroyed(this, _boardState);
        RunAnimation(new(AnimationType.TileDestroyed, this, null, _damageSource ?? Int2.Zero, 0), null, _boardState);
    }

    /// <summary>Starts the fall of one step; the board has moved the tile already, or will.</summary>
    /// <param name="_from">The square that it leaves.</param>
    public void Fall(Int2 _from, BoardState _boardState)
    {
        if (!CanFall || State == TileState.Destroyed) return;
        TileArchetype.OnFall(this, _from, _boardState);
        State = TileState.Falling;
        RunAnimation(new(AnimationType.TileFall, this, null, Int2.Zero, 0), null, _boardState);
    }

    /// <summary>Reports one more item of its kind, which daily goals count. Kinds that are collected without a hit call it themselves.</summary>
    internal void AnnounceCleared(BoardState boardState)
    {
        if (boardState.FiresEvents) EventManager.Fire(this, new Match3ItemClearedEvent { ItemId = TileArchetype.Name });
    }

    void Announce(BoardState boardState, string eventId, bool countsAsCleared)
    {
        if (boardState.FiresEvents && !string.IsNullOrEmpty(eventId)) EventManager.Fire(eventId, this);
        if (countsAsCleared) AnnounceCleared(boardState);
    }
}
