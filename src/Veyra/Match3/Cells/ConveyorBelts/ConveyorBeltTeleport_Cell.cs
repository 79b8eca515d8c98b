namespace Veyra.Match3;

/// <summary>The end of a belt that goes on elsewhere.</summary>
public class ConveyorBeltTeleport_Cell(ICellArchetype _archetype, Int3 _position, Int2 _size, Direction _gravity, int _health, Match3Level.LevelCell _levelCell)
    : Cell(_archetype, _position, _size, _gravity, _health, _levelCell)
{
    /// <summary>The number that it shares with its receiver.</summary>
    public int ReceiverId;

    /// <summary>The belt on which its tiles go on, if there is one.</summary>
    public ConveyorBelt_Cell? OutputBelt;

    /// <inheritdoc/>
    protected internal override void OnBoardCopied(BoardCopy _copy)
    {
        base.OnBoardCopied(_copy);
        OutputBelt = (ConveyorBelt_Cell?)_copy.Of(OutputBelt);
    }
}
