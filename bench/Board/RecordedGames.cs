using Veyra.Match3;

namespace Bench;

/// <summary>
/// Plays every level with fixed seeds and prints a fingerprint of everything that happened on its board. Compare the output from before and
/// after a change to how the rules are computed.
/// </summary>
static class RecordedGames
{
    const int TicksToRest = 1000;

    [Measurement("games", "fingerprints of played games, which refactoring must not change", "[GAMES] [LEVEL …]")]
    static void Run(string[] arguments)
    {
        int games = int.Parse(arguments.FirstOrDefault() ?? "15");
        Stage.OpenContent();
        string[] labels = [LevelCheck.Label, "Match3 Demonstration"];
        string[] levels = [.. ContentCatalogue.FindLocationsAsync(labels, typeof(Match3Level)).GetAwaiter().GetResult()
            .Select(location => location.PrimaryKey)
            .Where(name => arguments.Length < 2 || arguments[1..].Contains(name))
            .Distinct().OrderBy(name => name.Length).ThenBy(name => name, StringComparer.Ordinal)];
        bool isVerbose = arguments.Length > 1;
        foreach (string name in levels)
            for (uint seed = 1; seed <= games; seed++) Play(name, seed, null, isVerbose);
        // Now as the game's main thread, with a slow view.
        GameLoop.Restart();
        ProgramLoad.Run(ProgramLoadStage.AfterFirstScene);
        foreach (string name in levels)
            for (uint seed = 1; seed <= (games + 4) / 5; seed++) Play(name, seed, new SlowView(seed), isVerbose);
    }

    static void Play(string name, uint seed, SlowView? view, bool isVerbose)
    {
        Chance.Seed((int)seed);
        var controller = new BoardController(ContentCatalogue.Load<Match3Level>(name), (IBoardView?)view ?? new HiddenBoardView(), seed);
        var board = controller.BoardState;
        var search = new Match3AI(controller);
        var random = new RandomStream(seed + 100);
        var record = new Fingerprint();
        view?.Listen(record);
        Listen(controller, record);
        int move = 0;
        for (; move < 40 && controller.GameState == Match3GameState.InProgress; move++)
        {
            search.FindAllPossibleMoves(controller);
            foreach (var found in search.FoundMoves) record.Add(found);
            record.Add(board.Moves.IsMovePossible() ? 1 : 0);
            if (search.FoundMoves.Count == 0)
            {
                record.Add(board.Moves.ShuffleUntilPossibleMove() ? 1 : 0);
                record.Add(board);
                if (!board.Moves.IsMovePossible()) break;
                continue;
            }
            var chosen = search.FoundMoves[random.Index(search.FoundMoves.Count)];
            if (move % 10 == 5) chosen = search.GetPossibleMove((AIMoveSearchType)(1 + move / 10 + (int)seed % 2)) ?? chosen;
            Match3AI.PerformAIMove(controller, chosen, 0);
            for (int tick = 0; tick < TicksToRest && !board.AtRest; tick++)
            {
                if (view is not null) GameLoop.Step(1 / 60f);
                controller.UpdateBoard();
                if ((tick + move) % 17 == 0) PlayCopy(controller, record);
            }
            if (isVerbose) Console.WriteLine($"  {name} {seed} move {move} {chosen}: {record}");
        }
        Console.WriteLine($"{name,-24} {seed,3} {(view is null ? "unseen" : "seen"),-6} {move,3} moves {board.TickCount,6} ticks {record}");
    }

    // A copy plays on identically, whenever it is made.
    static void PlayCopy(BoardController controller, Fingerprint record)
    {
        var copy = controller.Clone();
        record.Add(copy.BoardState);
        Listen(copy, record);
        copy.BoardState.TickUntilRest(false, TicksToRest);
        record.Add(copy.GoalDistance);
    }

    static void Listen(BoardController controller, Fingerprint record)
    {
        var board = controller.BoardState;
        controller.OnTick += () => record.Add(board);
        board.TileDestroyed += tile => record.Add(1, tile.Position);
        board.TileDamaged += tile => record.Add(2, tile.Position);
        board.CellDestroyed += cell => record.Add(3, cell.Position.XY);
        board.CellDamaged += cell => record.Add(4, cell.Position.XY);
        board.BombExploded += bomb => record.Add(5, bomb.Position);
        board.PositionDamaged += position => record.Add(6, position);
        board.Matches.TileMatched += (tile, match) => record.Add(7 + (int)match.MatchType, tile.Position);
        board.Matches.OnMatch += match => record.Add(20 + match.Tiles.Length + 100 * match.LargestRowLength, match.CreateNewTilePosition);
        board.Moves.Shuffle += () => record.Add(30);
    }

    /// <summary>Hashes everything it is given, in order.</summary>
    sealed class Fingerprint
    {
        ulong hash = 14695981039346656037;

        public void Add(int value) => hash = (hash ^ (uint)value) * 1099511628211;

        public void Add(int kind, Int2 place)
        {
            Add(kind);
            Add(place.GetHashCode());
        }

        public void Add(AIMove move)
        {
            Add((int)move.Type, move.TileA);
            Add((int?)move.MatchColour ?? -1, move.TileB);
        }

        public void Add(BoardState board)
        {
            Add(board.LayoutHashCode);
            Add((int)board.Random.State);
            Add((int)board.SpawnerRandom.State);
            Add((int)board.TickCount);
            Add(board.AtRest ? 1 : 0);
        }

        public override string ToString() => $"{hash:X16}";
    }

    /// <summary>Every animation takes a few frames.</summary>
    sealed class SlowView(uint seed) : IBoardView
    {
        readonly IAnimationSettings settings = ContentCatalogue.Load<AnimationSettings>("settings/match3/animation");
        RandomStream random = new(seed);
        Fingerprint? record;

        public bool AnimationsEnabled { get; set; } = true;

        public IAnimationSettings AnimationSettings => settings;

        public void Listen(Fingerprint fingerprint) => record = fingerprint;

        public Task RunAnimation(TileAnimationEvent request)
        {
            record?.Add((int)request.Type, request.Tile.Position);
            record?.Add(AnimationsEnabled ? 1 : 0, request.TargetPos);
            return Show();
        }

        public Task RunAnimation(CellAnimationEvent request)
        {
            record?.Add((int)request.Type, request.Cell.Position.XY);
            return Show();
        }

        public Task RunAnimation(BoardAnimationEvent request)
        {
            record?.Add((int)request.Type, request.TargetPos);
            return Show();
        }

        // Each step of a fall is short, or a move would take for ever.
        Task Show() => AnimationsEnabled ? Wait.Frames(1 + random.Index(4)).AsTask() : Task.CompletedTask;
    }
}
