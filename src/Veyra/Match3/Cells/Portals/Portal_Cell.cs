namespace Veyra.Match3;

/// <summary>A hole through which tiles fall to another place.</summary>
public class Portal_Cell(ICellArchetype _archetype, Int3 _position, Direction _gravity, Match3Level.LevelCell _levelCell)
    : Cell(_archetype, _position, Int2.One, _gravity, 1, _levelCell)
{
    /// <summary>The number that it shares with its receiver.</summary>
    public int ReceiverId;

    /// <summary>Where its tiles go on, if anywhere.</summary>
    public PortalReceiver_Cell? ReceiverCell;

    /// <inheritdoc/>
    protected internal override void OnBoardCopied(BoardCopy _copy)
    {
        base.OnBoardCopied(_copy);
        ReceiverCell = (PortalReceiver_Cell?)_copy.Of(ReceiverCell);
    }
}
