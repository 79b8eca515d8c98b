namespace Veyra.Match3;

/// <summary>
/// Runs one level: builds its board, makes the player's moves, counts turns and goals, and decides whether the level is won. Clone
/// it to look ahead.
/// </summary>
public sealed partial class BoardController
{
    /// <summary>Far more ticks than any board needs to settle. One that exceeds it has a piece that never rests.</summary>
    const int SettleTickLimit = 2000;

    public readonly Match3Level Level;
    public readonly BoardState BoardState;

    /// <summary>The controller's own copies of the level's goals.</summary>
    public readonly Goal[] Goals;

    /// <summary>Cancelled when the level ends, which stops views and effects.</summary>
    public readonly CancellationTokenSource BoardCancelTokenSource = new();

    BoardRecording? recording;

    /// <summary>Builds the board of a level.</summary>
    /// <param name="seed">The same seed gives the same board; 0 uses the level's own, or a random one if it has none.</param>
    /// <param name="difficultyModifier">The share of turns to add, or to take away if negative.</param>
    /// <param name="tickUntilRest">Settles the board at once, without showing it.</param>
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

    /// <summary>Wraps a board that is already in play.</summary>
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

    /// <summary>The requested seed. If it is 0, the board has chosen its own.</summary>
    public uint Seed { get; private init; }

    /// <summary>An independent, invisible copy, for searches and for computing rewards.</summary>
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

    /// <summary>Stops everything still running for this level.</summary>
    public void EndGame() => BoardCancelTokenSource.Cancel();

    /// <summary>Records every move from now on.</summary>
    /// <param name="recordTileIds">Whether to tell tiles of the same kind apart.</param>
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

    /// <summary>Copies of the level's spawners, moved to board coordinates.</summary>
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
        // Missing goals have no copies here, so they are left out of both arrays.
        Goal[] levelGoals = [.. Level.Goals.Where(goal => goal != null).Select(goal => goal!)];
        return Array.ConvertAll(Level.Sections, section => section.Clone(section.Position + offset, levelGoals, Goals));
    }

    /// <summary>The squares that a piece covers. All of them must be on the board.</summary>
    IEnumerable<Int2> Footprint(Int2 position, Int2 size, Int2 boardSize, BaseFactory factory)
    {
        if (position.X + size.X > boardSize.X || position.Y - size.Y + 1 < 0)
            throw new InvalidOperationException(
                $"{factory.Name} at {position} covers {size.X} x {size.Y} squares and reaches beyond the board of level {Level.Name}.");
        return PositionUtilities.GetCoveredSquares(position, size);
    }

    InvalidOperationException MissingFactory(string piece, Int2 position) =>
        new($"The {piece} at {position} of level {Level.Name} has no factory.");

    /// <summary>Makes the player's swap. Returns false when it is invalid, or undone because it needs a match and makes none.</summary>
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
        // A tile that the attempt itself has frozen, for a match that is still to come, isn't swapped back.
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

    /// <summary>Tries out a swap and undoes it.</summary>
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

    /// <summary>Runs one tick, and moves on to the next section when the current one is done.</summary>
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

    /// <summary>The combo count of the current move.</summary>
    int currentComboCount;

    public int StartingTurnCount { get; private init; }

    /// <summary>Turns used, minus turns granted.</summary>
    public int TurnsMade { get; private set; }

    /// <summary>The highest combo count since <see cref="ClearCombo"/>.</summary>
    public int CurrentCombo { get; private set; }

    /// <summary><see cref="int.MaxValue"/> for a level without a turn limit.</summary>
    public int TurnsRemaining => Level.InfiniteTurns ? int.MaxValue : StartingTurnCount - TurnsMade;

    /// <summary>Always in progress while the board isn't at rest. A level without goals is never won.</summary>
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

/// <summary>The state of a level, or its result.</summary>
public enum Match3GameState
{
    InProgress = 0,
    GameLost = 1,
    GameWon = 2,
    GameError = 3,
}
