namespace Veyra.Match3;

/// <summary>Plays one level on one board.</summary>
public partial class BoardController(BoardState _boardState)
{
    public BoardState BoardState { get; } = _boardState;
}
