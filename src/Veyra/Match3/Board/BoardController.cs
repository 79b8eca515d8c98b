namespace Veyra.Match3;

/// <summary>
/// Plays one level: builds its board, takes the player's moves, counts turns and goals, and knows whether the level is won.
/// It copies itself for whoever wants to look ahead.
/// </summary>
public sealed partial class BoardController
{
    /// <summary>Far beyond what any board needs to settle. Whoever passes it has a piece that never rests.</summary>
    const int SettleTickLimit = 2000;

    public readonly Match3Level Level;
    public readonly BoardState BoardState;

    /// <summary>The controller's own copies of the level's goals.</summary>
    public readonly Goal[] Goals;

    /// <summary>Cancelled when the level ends. Views and effects stop by it.</summary>
    public readonly CancellationTokenSource BoardCancelTokenSource = new();

    BoardRecording? recording;

    /// <summary>Builds the board of a level.</summary>
    /// <param name="_seed">Gives the same board again; 0 takes the level's own seed, or chance where it has none.</param>
    /// <param name="_difficultyModifier">The share of turns that is added, or taken away.</param>
    /// <param name="_tickUntilRest">Lets the board settle at once, unseen.</param>
    public BoardController(Match3Level _level, IBoardView _boardView, uint _seed = 0, float _difficultyModifier = 0, bool _tickUntilRest = true)
    {
        Level = _level;
        BoardView = _boardView;
        Seed = _seed != 0 ? _seed : (uint)_level.FixedSeed;
        StartingTurnCount = Math.Max(1, _level.TurnCount + (int)MathF.Round(_level.TurnCount * _difficultyModifier));
        Goals = [.. _level.Goals.Where(goal => goal != null).Select(goal => goal!.Clone())];
        BoardState = CreateBoardState(Seed);
        BindLevelGoals(true);
        StartSections();
        if (!BoardState.Moves.IsMovePossible()) BoardState.Moves.ShuffleUntilPossibleMove();
        if (_tickUntilRest) Settle();

        BoardState.Matches.OnMatch += _ => AddComboCount(1);
        BoardState.Matches.OnMatch += BoardState.OnMatchGemGroupDamaged;
        BoardState.BombExploded += _ => AddComboCount(1);
        BoardState.OnTurnCountAltered += AddTurns;
    }

    /// <summary>Wraps a board that is being played already.</summary>
    public BoardController(Match3Level _level, BoardState _boardState, Goal[] _goals)
    {
        Level = _level;
        BoardState = _boardState;
        BoardView = _boardState.Animation.BoardView;
        Goals = _goals;
        BindLevelGoals(false);
        StartSections();
    }

    /// <summary>Raised after every tick that <see cref="UpdateBoard"/> has run.</summary>
    public event Action? OnTick;

    /// <summary>Raised after the board moved on to the next section of its level.</summary>
    public event Action? OnSectionComplete;

    public IBoardView BoardView { get; private set; }

    /// <summary>The seed that was asked for. The board's own tells which one chance chose.</summary>
    public uint Seed { get; private init; }

    /// <summary>An independent copy that nobody sees, for searches and for computing rewards.</summary>
    public BoardController Clone()
    {
        var board = BoardState.Clone();
        var level = Level.Clone();
        level.Goals = board.Goals;
        return new BoardController(level, board, board.Goals)
        {
            Seed = Seed,
            StartingTurnCount = StartingTurnCount,
            TurnsMade = TurnsMade,
        };
    }

    /// <summary>Stops whatever still runs for this level.</summary>
    public void EndGame() => BoardCancelTokenSource.Cancel();

    /// <summary>Keeps a log of every move from now on.</summary>
    /// <param name="_recordTileIds">Whether it tells the tiles of one kind apart.</param>
    public BoardRecording EnableRecording(bool _recordTileIds) => recording = new BoardRecording(Level, BoardState.Seed, _recordTileIds);

    void StartSections()
    {
        foreach (var section in BoardState.LevelSections) section.OnLevelStart(this);
        BoardState.ActiveSection.OnActivated(this);
    }

    void Settle()
    {
        var view = BoardView;
        BoardView = new HiddenBoardView();
        BoardState.TickUntilRest(false, SettleTickLimit);
        BoardView = view;
        if (!BoardState.AtRest) EngineLog.Error($"The board of level {Level.Name} (seed {BoardState.Seed}) has not come to rest after {SettleTickLimit} ticks.");
    }
}
