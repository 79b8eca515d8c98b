using Veyra.Events;
using Larkspur.Events;

namespace Veyra.Match3;

public partial class Cell
{
    public void Damage(int _amount, BoardState _boardState)
    {
        if (!CellArchetype.TakesDamage || Invincible || State == CellState.Destroyed || CellArchetype.IsShielded(this, _boardState)) return;
        Health -= _amount;
        CellArchetype.OnDamaged(this, _boardState.Tiles[Position.X, Position.Y], _boardState);
        _boardState.OnCellDamaged(this);
        if (Health < 1)
        {
            Announce(_boardState, CellArchetype.OnDestroyedEvent, false);
            DestroyCell(_boardState);
        }
        else Announce(_boardState, CellArchetype.OnDamagedEvent, CellArchetype.CollectGoalWhenDamaged);
    }

    /// <summary>Destroys the cell, whatever its health. It leaves the board in the next clearing.</summary>
    public void DestroyCell(BoardState? _boardState)
    {
        if (_boardState is null) return;
        State = CellState.Destroyed;
        _boardState.NoteCellChange();
        var tile = _boardState.Tiles[Position.X, Position.Y];
        CellArchetype.OnDestroyed(this, tile, _boardState);
        for (int layer = 0; layer < _boardState.Cells.Layers; layer++)
            if (_boardState.Cells[Position.X, Position.Y, layer] is { } other && other != this)
                other.CellArchetype.OnStackedCellDestroyed(other, this, tile, _boardState);
        RunAnimation(new(AnimationType.CellDestroyed, this), null, _boardState);
        // A kind that counts its hits has counted them all by now.
        Announce(_boardState, "", !CellArchetype.CollectGoalWhenDamaged);
    }

    void Announce(BoardState boardState, string eventId, bool countsAsCleared)
    {
        if (!boardState.FiresEvents) return;
        if (!string.IsNullOrEmpty(eventId)) EventManager.Fire(eventId, this);
        if (countsAsCleared) EventManager.Fire(this, new Match3ItemClearedEvent { ItemId = CellArchetype.Name });
    }
}
