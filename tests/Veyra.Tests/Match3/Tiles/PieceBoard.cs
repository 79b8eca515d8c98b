using Veyra.Match3;

namespace Veyra.Tests.Match3.Tiles;

/// <summary>Small boards with the game's own letters and pieces. Rows are separated by slashes.</summary>
sealed class PieceBoard
{
    readonly LevelLetters letters = GameContent.Load<LevelLetters>("settings/match3/letters");
    readonly TextBoard text = new();

    public PieceBoard()
    {
        foreach (var (letter, pieces) in letters.letters)
        {
            var values = letters.values.GetValueOrDefault(letter);
            if (pieces is [TileFactory tile]) text.With(letter[0], tile, values);
            else if (pieces is [CellFactory cell]) text.With(letter[0], cell, values);
        }
    }

    public TileFactory this[char letter] => text[letter];

    /// <summary>Gives a letter other placement values, or gives those values a letter of their own.</summary>
    public PieceBoard With(char letter, string values, char? own = null)
    {
        text.With(own ?? letter, text[letter], values);
        return this;
    }

    /// <summary>A board whose goals count as in play.</summary>
    /// <param name="goals">Letters of the pieces to collect, ten of each.</param>
    public BoardState Build(string rows, string goals = "", IBoardView? view = null, LevelSection[]? sections = null, uint seed = 1)
    {
        Goal[] asked = [.. goals.Select(letter => new CollectTiles_Goal { targetTiles = [new(text[letter].tileArchetype, 10)] })];
        var board = text.Build(rows.Replace('/', '\n'), goals: asked, view: view, sections: sections, seed: seed);
        foreach (var goal in board.Goals) goal.OnLevelStart(board);
        _ = new BoardController(SettingsAsset.Create<Match3Level>("Pieces"), board, board.Goals);
        return board;
    }

    public string Show(BoardState board) => text.Write(board).Replace('\n', '/');

    /// <summary>Runs the board until it rests, and fails if it never does.</summary>
    public string Settle(BoardState board)
    {
        board.TickUntilRest(board.Animation.BoardView.AnimationsEnabled, 200);
        Assert.True(board.AtRest, "The board doesn't come to rest.");
        return Show(board);
    }

    /// <summary>Ends the turn, as after a move that changed nothing else.</summary>
    public string EndTurn(BoardState board)
    {
        board.Moves.LogMoveMade();
        board.QueueOnTurnCallbacks = true;
        return Settle(board);
    }

    public string Hit(BoardState board, int x, int y, int times = 1)
    {
        for (int i = 0; i < times; i++) board.Damage(new(x, y), 1);
        return Settle(board);
    }

    public static int Collected(BoardState board) => board.Goals.Sum(goal => goal.GetTargets().Sum(target => target.CurrentCount));
}
