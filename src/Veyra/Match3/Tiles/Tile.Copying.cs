namespace Veyra.Match3;

public partial class Tile
{
    /// <summary>A copy for another board. What its view was still showing has ended there, on that board.</summary>
    public Tile Clone(BoardState _boardState)
    {
        var copy = Copy();
        copy.EndCopiedAnimation(_boardState);
        return copy;
    }

    /// <summary>The bare copy. Its animation still counts as running until <see cref="EndCopiedAnimation"/>.</summary>
    internal Tile Copy()
    {
        var copy = (Tile)MemberwiseClone();
        if (TileParameters.Length > 0) copy.TileParameters = [.. TileParameters];
        return copy;
    }

    internal void EndCopiedAnimation(BoardState boardState)
    {
        if (AnimationType != AnimationType.None) EndAnimation(animationOnComplete, boardState);
    }

    /// <summary>
    /// Runs on each copy once a copied board is whole. A kind that refers to other pieces exchanges them here for those of
    /// the copied board.
    /// </summary>
    protected internal virtual void OnBoardCopied(BoardCopy _copy) => ExtendedFallCell = _copy.Of(ExtendedFallCell);
}
