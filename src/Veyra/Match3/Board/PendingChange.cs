namespace Veyra.Match3;

/// <summary>A change of a board that comes when its view has shown the way there: a strike after its flight.</summary>
public abstract class PendingChange
{
    /// <summary>Makes the change, and gives back whatever was held for it, even when it fails.</summary>
    public abstract void Make(BoardState _boardState);

    /// <summary>The same change for a copy of its board, with the pieces of the copy.</summary>
    public abstract PendingChange CopyFor(BoardCopy _copy);
}
