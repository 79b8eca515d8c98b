namespace Veyra.Match3;

public partial class Cell
{
    /// <summary>A copy for another board. What its view was still showing has ended there.</summary>
    public Cell Clone()
    {
        var copy = Copy();
        copy.EndCopiedAnimation();
        return copy;
    }

    /// <summary>A copy at another place, not yet put on the board.</summary>
    public Cell Clone(Int3 _newPosition)
    {
        var copy = Clone();
        copy.Position = _newPosition;
        return copy;
    }

    /// <summary>The bare copy. Its animation still counts as running until <see cref="EndCopiedAnimation"/>.</summary>
    internal Cell Copy()
    {
        var copy = (Cell)MemberwiseClone();
        if (CellParameters.Length > 0) copy.CellParameters = [.. CellParameters];
        return copy;
    }

    internal void EndCopiedAnimation()
    {
        if (AnimationType != AnimationType.None) EndAnimation(animationOnComplete);
    }

    /// <inheritdoc cref="Tile.OnBoardCopied"/>
    protected internal virtual void OnBoardCopied(BoardCopy _copy) => ExtendedFallTile = _copy.Of(ExtendedFallTile);
}
