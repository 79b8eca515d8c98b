using Veyra.Match3;

namespace Bench;

/// <summary>The game's own rules on a plain level: gems of five colours and nothing else.</summary>
sealed class PlainGame
{
    const int Size = 9;

    readonly BoardController controller;
    readonly Match3AI search;
    RandomStream random;

    public PlainGame(uint seed)
    {
        random = new(seed);
        controller = new(PlainLevel.Create(Size), new HiddenBoardView(), seed);
        search = new(controller);
    }

    public long Moves { get; private set; }

    public long Ticks => controller.BoardState.TickCount;

    /// <summary>Plays random legal moves, and lets the board settle after each.</summary>
    public void Play(int count)
    {
        for (int i = 0; i < count; i++)
        {
            search.FindAllPossibleMoves(controller);
            if (search.FoundMoves.Count == 0)
            {
                controller.BoardState.Moves.ShuffleUntilPossibleMove();
                controller.BoardState.TickUntilRest(false, 1000);
                continue;
            }
            Match3AI.PerformAIMove(controller, search.FoundMoves[random.Index(search.FoundMoves.Count)], 1000);
            if (!controller.BoardState.AtRest) throw new InvalidOperationException("The board doesn't come to rest.");
            Moves++;
        }
    }

    /// <summary>Runs ticks in which nothing happens.</summary>
    public void Rest(int count)
    {
        for (int i = 0; i < count; i++) controller.BoardState.Tick();
    }

    public void ListMoves(int count)
    {
        for (int i = 0; i < count; i++) search.FindAllPossibleMoves(controller);
    }

    public void CopyBoard(int count)
    {
        for (int i = 0; i < count; i++) GC.KeepAlive(controller.BoardState.Clone());
    }

    public void CopyController(int count)
    {
        for (int i = 0; i < count; i++) GC.KeepAlive(controller.Clone());
    }

    public void FindBestMove(AIMoveSearchType type, int count)
    {
        for (int i = 0; i < count; i++) search.GetPossibleMove(type);
    }
}
