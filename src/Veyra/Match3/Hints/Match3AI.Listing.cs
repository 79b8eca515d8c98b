namespace Veyra.Match3;

public sealed partial class Match3AI
{
    /// <summary>Lists every move of a board. Swaps that need a match are tried on it and taken back.</summary>
    public void FindAllPossibleMoves(BoardController _boardController)
    {
        foundMoves.Clear();
        var board = _boardController.BoardState;
        board.Moves.FindAllMoves(foundMoves);
    }
}
