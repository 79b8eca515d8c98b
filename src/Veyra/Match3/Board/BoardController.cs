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
    /// <param name="seed">Gives the same board again; 0 takes the level's own seed, or chance where it has none.</param>
    /// <param name="difficultyModifier">The share of turns that is added, or taken away.</param>
    /// <param name="tickUntilRest">Lets the board settle at once, unseen.</param>
    public BoardController(Match3Level level, IBoardView boardView, uint seed = 0, float difficultyModifier = 0, bool tickUntilRest = true)
    {
        Level = level;
        BoardView = boardView;
        Seed = seed != 0 ? seed : (uint)level.FixedSeed;
        StartingTurnCount = Math.Max(1, level.TurnCount + (int)MathF.Round(level.TurnCount * difficultyModifier));
        Goals = [.. level.Goals.Where(goal => goal != null).Select(goal => goal!.Clone())];
        BoardState = CreateBoardState(Seed);
        BindLevelGoals(true);
        StartSections();
        if (!BoardState.Moves.IsMovePossible()) BoardState.Moves.ShuffleUntilPossibleMove();
        if (tickUntilRest) Settle();

        BoardState.Matches.OnMatch += _ => AddComboCount(1);
        BoardState.Matches.OnMatch += BoardState.OnMatchGemGroupDamaged;
        BoardState.BombExploded += _ => AddComboCount(1);
        BoardState.OnTurnCountAltered += AddTurns;
    }

    /// <summary>Wraps a board that is being played already.</summary>
    public BoardController(Match3Level level, BoardState boardState, Goal[] goals)
    {
        Level = level;
        BoardState = boardState;
        BoardView = boardState.Animation.BoardView;
        Goals = goals;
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
    /// <param name="recordTileIds">Whether it tells the tiles of one kind apart.</param>
    public BoardRecording EnableRecording(bool recordTileIds) => recording = new BoardRecording(Level, BoardState.Seed, recordTileIds);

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
        if (!BoardState.AtRest)
            EngineLog.Error(
                $"The board of level {Level.Name} (seed {BoardState.Seed}) has not come to rest after {SettleTickLimit} ticks.");
    }

    /// <summary>Builds the board from the level's entries, whose rows are counted from the bottom.</summary>
    BoardState CreateBoardState(uint seed)
    {
        var bounds = Level.Bounds;
        var size = bounds.Size;
        var cells = new CellGrid(size.X, size.Y, size.Z);
        foreach (var entry in Level.AllCells())
        {
            var position = new Int3(entry.Position.X, size.Y - 1 - entry.Position.Y, entry.Position.Z);
            var cell = (entry.Cell.OrNull() ?? throw MissingFactory("cell", position.XY)).CreateCell(position, entry);
            foreach (var square in Footprint(position.XY, cell.Size, size.XY, entry.Cell!)) cells[square.X, square.Y, position.Z] = cell;
        }

        Grid<bool> horizontalWalls = new(size.X, size.Y), verticalWalls = new(size.X, size.Y);
        foreach (var wall in Level.AllWalls())
        {
            var position = new Int2(wall.Position.X, size.Y - 1 - wall.Position.Y);
            var walls = wall.Horizontal ? horizontalWalls : verticalWalls;
            if (!walls.Contains(position))
                throw new InvalidOperationException($"Position {position} is outside range of wall array ({walls.Width}, {walls.Height})");
            walls[position] = true;
        }

        var board = new BoardState(cells, new Grid<Tile?>(size.X, size.Y), horizontalWalls, verticalWalls, CreateSections(),
            Level.PreventShufflePositions.Select(Level.LevelToBoardPos),
            CreateSpawners(), Goals, Level.GetLevelProperties(), BoardView, seed);
        foreach (var entry in Level.AllTiles())
        {
            var position = new Int2(entry.Position.X, size.Y - 1 - entry.Position.Y);
            var tile = (entry.Tile.OrNull() ?? throw MissingFactory("tile", position)).CreateTile(position, board, entry);
            foreach (var square in Footprint(position, tile.Size, size.XY, entry.Tile!)) board.Tiles[square] = tile;
        }
        return board;
    }

    /// <summary>The spawners feed places of the board; what the level holds stays as it is.</summary>
    IEnumerable<ISpawner> CreateSpawners()
    {
        var min = Level.Bounds.Min;
        foreach (var spawner in Level.Spawners)
        {
            if (spawner is null) continue;
            var moved = spawner.Clone();
            moved.EntryRegionOffset = new Int2(-min.X, min.Y);
            yield return moved;
        }
    }

    LevelSection[] CreateSections()
    {
        var bounds = Level.Bounds;
        var offset = new Int2(-bounds.Min.X, bounds.Max.Y - BoardState.SectionSize.Y);
        // The controller has no copies of missing goals, so their places are left out on both sides.
        Goal[] levelGoals = [.. Level.Goals.Where(goal => goal != null).Select(goal => goal!)];
        return Array.ConvertAll(Level.Sections, section => section.Clone(section.Position + offset, levelGoals, Goals));
    }

    /// <summary>The squares that a piece covers, all of which have to lie on the board.</summary>
    IEnumerable<Int2> Footprint(Int2 position, Int2 size, Int2 boardSize, BaseFactory factory)
    {
        if (position.X + size.X > boardSize.X || position.Y - size.Y + 1 < 0)
            throw new InvalidOperationException(
                $"{factory.Name} at {position} covers {size.X} x {size.Y} squares and reaches beyond the board of level {Level.Name}.");
        return PositionUtilities.GetCoveredSquares(position, size);
    }

    InvalidOperationException MissingFactory(string piece, Int2 position) =>
        new($"The {piece} at {position} of level {Level.Name} has no factory.");

    /// <summary>Makes the player's swap. False when it is refused, or taken back because it needs a match and makes none.</summary>
    public bool SwapTiles(TileSwap swap)
    {
        recording?.RecordMove(BoardState, new AIMove(AIMove.MoveType.SwapTiles, swap.TileAStartPosition, swap.TileBStartPosition));
        var start = swap.TileA.Position;
        if (!BoardState.Moves.SwapTiles(swap, true))
        {
            recording?.PopLastSnapshot();
            return false;
        }
        BoardState.Moves.OnAttemptSwap(swap);
        // A tile that the attempt itself has seized stays where it is.
        if (swap.MatchRequired && !MakesMatch(swap) && swap.TileA.CanSwap && swap.TileB is null or { CanSwap: true })
        {
            BoardState.Moves.TakeBack(swap.TileA, swap.TileB, start);
            recording?.PopLastSnapshot();
            return false;
        }
        currentComboCount = 0;
        swap.TileA.TileArchetype.OnSwapped(swap.TileA, swap.TileB, BoardState);
        swap.TileB?.TileArchetype.OnSwapped(swap.TileB, swap.TileA, BoardState);
        BoardState.Moves.LogMoveMade();
        UpdateBoard();
        TurnsMade++;
        BoardState.QueueOnTurnCallbacks = true;
        return true;
    }

    /// <summary>Tries a swap and puts everything back.</summary>
    public bool SwapResultsInMatch(TileSwap swap)
    {
        var start = swap.TileA.Position;
        if (!BoardState.Moves.SwapTiles(swap, false)) return false;
        bool makesMatch = MakesMatch(swap);
        BoardState.Moves.TakeBack(swap.TileA, swap.TileB, start);
        return makesMatch;
    }

    public void TapTile(Tile tile)
    {
        TurnsMade++;
        BoardState.QueueOnTurnCallbacks = true;
        currentComboCount = 0;
        tile.TileArchetype.OnTapped(tile, BoardState);
        recording?.RecordMove(BoardState, new AIMove(AIMove.MoveType.TapTile, tile.Position));
        BoardState.Moves.LogMoveMade();
        UpdateBoard();
    }

    /// <summary>Runs one tick, and goes on to the next section when the present one is done.</summary>
    public void UpdateBoard()
    {
        BoardState.Tick();
        OnTick?.Invoke();
        recording?.TakeSnapshop(BoardState);
        if (BoardState.IsLastSection || !BoardState.ActiveSection.CanProgress(this)) return;
        BoardState.ActiveSection.OnDeactivated(this);
        BoardState.SetNextSectionActive();
        BoardState.ActiveSection.OnActivated(this);
        OnSectionComplete?.Invoke();
    }

    bool MakesMatch(TileSwap swap)
    {
        BoardState.Positioning.GetActiveSectionBounds(false, out var min, out var max);
        return BoardState.Matches.MatchAnalyzer.HasMatches(BoardState.Tiles, min, max, swap);
    }

    /// <summary>The chain of the current move.</summary>
    int currentComboCount;

    public int StartingTurnCount { get; private init; }

    /// <summary>Turns used. Turns that are granted lower it.</summary>
    public int TurnsMade { get; private set; }

    /// <summary>The longest chain since <see cref="ClearCombo"/>.</summary>
    public int CurrentCombo { get; private set; }

    /// <summary>The largest number there is on levels that never end.</summary>
    public int TurnsRemaining => Level.InfiniteTurns ? int.MaxValue : StartingTurnCount - TurnsMade;

    /// <summary>Decided only while the board rests. A level without goals is never won.</summary>
    public Match3GameState GameState
    {
        get
        {
            if (!BoardState.AtRest) return Match3GameState.InProgress;
            if (Goals.Length > 0 && AllGoalsComplete) return Match3GameState.GameWon;
            return TurnsRemaining < 1 ? Match3GameState.GameLost : Match3GameState.InProgress;
        }
    }

    public void AddTurns(int amount) => TurnsMade -= amount;

    public void SetRemainingTurns(int amountRemaining) => TurnsMade = StartingTurnCount - amountRemaining;

    public void ClearCombo() => currentComboCount = CurrentCombo = 0;

    public void AddComboCount(int amount)
    {
        currentComboCount += amount;
        CurrentCombo = Math.Max(CurrentCombo, currentComboCount);
    }
}

/// <summary>How a level stands, or ended.</summary>
public enum Match3GameState
{
    InProgress = 0,
    GameLost = 1,
    GameWon = 2,
    GameError = 3,
}
