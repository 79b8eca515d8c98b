using Veyra.Match3;

namespace Veyra.Tests.Match3;

/// <summary>The game's own cells on text boards, by the letters that levels use.</summary>
static class GameCells
{
    /// <summary>Adds all letters that stand for cells. One that also changes the ground stands for what is on it.</summary>
    public static TextBoard WithGameCells(this TextBoard text)
    {
        foreach (var (letter, pieces) in GameContent.Load<LevelLetters>("settings/match3/letters").letters)
            if (pieces.LastOrDefault() is CellFactory cell) text.With(letter[0], cell);
        return text.With('_', GameContent.Load<CellFactory>("settings/match3/ground/ClosedSquare"));
    }

    /// <summary>The factory behind a letter.</summary>
    public static CellFactory Of(char letter) =>
        (CellFactory)GameContent.Load<LevelLetters>("settings/match3/letters").letters[letter.ToString()][^1];

    /// <summary>A board from rows separated by slashes.</summary>
    public static BoardState Build(this TextBoard text, string rows, string[] layers, Goal[]? goals = null, IBoardView? view = null) =>
        text.Build(Lines(rows), layers: [.. layers.Select(Lines)], goals: goals, view: view);

    /// <summary>The codes of what lies above the ground, from the lowest layer up.</summary>
    public static string Codes(BoardState board) => string.Join('/', Enumerable.Range(0, board.Cells.Height).Select(y =>
        string.Join(' ', Enumerable.Range(0, board.Cells.Width).Select(x => CodesAt(board, x, y)))));

    /// <summary>Runs the board as after a move, until it rests.</summary>
    public static void RestAfterMove(this BoardState board)
    {
        board.Moves.LogMoveMade();
        board.TickUntilRest(false, 60);
        Assert.True(board.AtRest);
    }

    static string CodesAt(BoardState board, int x, int y)
    {
        string codes = "";
        for (int layer = 1; layer < board.Cells.Layers; layer++)
            if (board.Cells[x, y, layer] is { } cell) codes += cell.CellArchetype.GetItemCode(cell);
        return codes.Length > 0 ? codes : ".";
    }

    static string Lines(string rows) => rows.Replace('/', '\n');
}
