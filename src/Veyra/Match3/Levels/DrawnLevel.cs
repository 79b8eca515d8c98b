namespace Veyra.Match3;

/// <summary>
/// A level written as rows of letters, from which it creates its entries when loaded. The format is described in
/// content/levels/README.md.
/// </summary>
public sealed class DrawnLevel : Match3Level
{
    const char NoSquare = '#', Nothing = '.', WallBelow = '_', WallAtRight = '|', WallOnBoth = 'J', KeptFromShuffles = '!';

    [Authored] internal LevelLetters letters = null!;

    /// <summary>Letters defined only for this level.</summary>
    [Authored] internal Dictionary<string, List<BaseFactory>> ownLetters = [];

    /// <summary>Placement values of letters in this level.</summary>
    [Authored] internal Dictionary<string, string> values = [];

    /// <summary>The colours that spawn, with their weights.</summary>
    [Authored] internal Dictionary<TileColour, float> colours = [];

    /// <summary>The colours of the initial board, if different.</summary>
    [Authored] internal Dictionary<TileColour, float> firstColours = [];

    /// <summary>How many of each letter's piece to collect: a number, or "all" for as many as the level has.</summary>
    [Authored] internal Dictionary<string, string> goals = [];

    [Authored] internal List<string> board = [];

    /// <summary>Further pieces on the same squares, with one drawing per layer.</summary>
    [Authored] internal List<List<string>> layers = [];

    /// <summary>Walls at the edges of squares.</summary>
    [Authored] internal List<string> walls = [];

    /// <summary>Letters that assign squares to spawners, and squares excluded from shuffles.</summary>
    [Authored] internal List<string> marks = [];

    /// <summary>Pieces that spawn among the gems in a fixed order, before those of other spawners.</summary>
    [Authored] internal List<DrawnDelivery> deliveries = [];

    [Authored] internal List<DrawnSection> sections = [];

    /// <summary>Whether random gems spawn at the top, after those of the level's own spawners.</summary>
    [Authored] internal bool refills = true;

    int Width => board[0].Length;

    int Height => board.Count;

    protected override void OnLoaded()
    {
        // A level created in code has nothing to draw.
        if (board.Count == 0) return;
        Draw();
        if (faults.Count > 0) throw ContentException.Of(faults);
    }

    /// <summary>The size of a section without its border.</summary>
    static readonly int WidestBoard = BoardState.SectionSize.X - 2, HighestBoard = BoardState.SectionSize.Y - 2;

    [NotAuthored] readonly List<ContentException> faults = [];

    void Draw()
    {
        CheckSize("board", board);
        foreach (var layer in layers) CheckSize("a drawing of layers", layer);
        if (walls.Count > 0) CheckSize("walls", walls);
        if (marks.Count > 0) CheckSize("marks", marks);
        if (sections.Count == 0 && (Width > WidestBoard || Height > HighestBoard))
            Report($"A board of {Width} columns and {Height} rows is too large to be played at once ({WidestBoard} and {HighestBoard}): "
                + "divide it with \"sections\".", board);
        foreach (var (colour, weight) in colours.Concat(firstColours).Where(entry => !AvailableColour.IsWeight(entry.Value)))
            Report($"{colour} has the weight {weight}: write a number from 0 to {AvailableColour.Heaviest}.");
        if (letters == null) Report("letters is missing: write \"letters\": \"settings/match3/letters\".");
        if (faults.Count > 0) return;

        if (colours.Count > 0) AvailableColourTiles = ToWeights(colours);
        if (firstColours.Count > 0) InitialSpawnColourTiles = ToWeights(firstColours);
        UseAvailableColourAsInitialSpawn = firstColours.Count == 0;
        DrawPieces();
        DrawWalls();
        PreventShufflePositions = [.. MarkedSquares(KeptFromShuffles.ToString()).Select(ToLevel)];
        PlaceSpawners();
        RecalculateBounds();
        if (faults.Count == 0) MakeGoals();
    }

    /// <param name="part">The faulty drawing or list, and the row or item in it, so that the check can name the line.</param>
    void Report(string fault, object? part = null, int row = -1) => faults.Add(ContentCheck.FaultOf(part ?? this, fault, row));

    /// <summary>Checks that all drawings have the board's size, and that it has no empty margin, which the game would crop.</summary>
    void CheckSize(string name, List<string> rows)
    {
        if (rows.Count != Height) Report($"{name} has {rows.Count} rows, and the board {Height}.", rows);
        for (int y = 0; y < rows.Count; y++)
            if (rows[y].Length != Width)
                Report($"Row {y + 1} of {name}, \"{rows[y]}\", has {rows[y].Length} letters, and the first row of the board {Width}.",
                    rows, y);
        if (faults.Count > 0 || rows != board) return;
        if (IsEmpty(board[0]) || IsEmpty(board[^1]) || IsEmpty(board.Select(row => row[0])) || IsEmpty(board.Select(row => row[^1])))
            Report($"The board has an empty margin: leave out rows and columns at its edges that hold only \"{NoSquare}\".", board);

        static bool IsEmpty(IEnumerable<char> squares) => squares.All(letter => letter == NoSquare);
    }

    /// <summary>Drawings start at the top; level coordinates start at the bottom.</summary>
    Int2 ToLevel(Int2 square) => new(square.X, Height - 1 - square.Y);

    void DrawPieces()
    {
        var cells = new List<LevelCell>();
        var tiles = new List<LevelTile>();
        for (int y = 0; y < Height; y++)
            for (int x = 0; x < Width; x++)
                if (board[y][x] != NoSquare) DrawSquare(new Int2(x, y), cells, tiles);
        Cells = [.. cells];
        Tiles = [.. tiles];
        CheckLargePieces();
    }

    void DrawSquare(Int2 square, List<LevelCell> cells, List<LevelTile> tiles)
    {
        var ground = new List<LevelCell>();
        LevelTile? standing = null;
        foreach (var (factory, parameters, drawing) in PiecesAt(square))
        {
            if (factory.ValidateParameters(parameters) is { } fault)
                Report($"{factory.Name} at {Place(square)}: {fault} Write them under \"values\".", drawing, square.Y);
            if (factory is CellFactory cell)
            {
                if (cell.Layer is < 0 or > HighestLayer)
                    Report($"{cell.Name} is on layer {cell.Layer}: choose one from 0 to {HighestLayer}.", drawing, square.Y);
                if (ground.Exists(other => other.Position.Z == cell.Layer))
                    Report($"{cell.Name} at {Place(square)} is on layer {cell.Layer}, and so is another cell there.",
                        drawing, square.Y);
                ground.Add(new LevelCell { Position = new Int3(ToLevel(square), cell.Layer), Cell = cell, Parameters = parameters });
            }
            else if (standing is null)
                standing = new LevelTile { Position = ToLevel(square), Tile = (TileFactory)factory, Parameters = parameters };
            else
                Report($"{factory.Name} at {Place(square)} is on the same square as {standing.Value.Tile!.Name}.", drawing, square.Y);
        }
        if (!ground.Exists(cell => cell.Position.Z == 0))
            ground.Insert(0, new LevelCell { Position = new Int3(ToLevel(square), 0), Cell = letters.ground });
        if (standing is null && board[square.Y][square.X] != Nothing && ground.Exists(cell => cell.Cell!.CellArchetype.AllowTiles))
            standing = new LevelTile { Position = ToLevel(square), Tile = letters.filler };
        cells.AddRange(ground);
        if (standing is { } tile) tiles.Add(tile);
    }

    /// <summary>A piece larger than one square extends right and up, and nothing else may stand there.</summary>
    void CheckLargePieces()
    {
        foreach (var large in Tiles)
        {
            if (large.Tile is not Standard_TileFactory { Size: var size } || size == Int2.One) continue;
            foreach (var other in Tiles)
            {
                var reach = other.Position - large.Position;
                if (reach != Int2.Zero && reach.X >= 0 && reach.Y >= 0 && reach.X < size.X && reach.Y < size.Y)
                    Report($"{other.Tile!.Name} at {Place(ToLevel(other.Position))} is on a square that {large.Tile.Name} covers: "
                        + $"write \"{Nothing}\" there.", board, ToLevel(other.Position).Y);
            }
        }
    }

    IEnumerable<(BaseFactory Factory, string? Parameters, List<string> Drawing)> PiecesAt(Int2 square)
    {
        foreach (var drawing in layers.Prepend(board))
        {
            char letter = drawing[square.Y][square.X];
            if (letter == Nothing || (letter == NoSquare && drawing != board)) continue;
            foreach (var factory in PiecesOf(letter.ToString(), Place(square), drawing, square.Y))
                yield return (factory, factory.Parameters.Count > 0 ? ValuesOf(letter.ToString()) : null, drawing);
        }
    }

    List<BaseFactory> PiecesOf(string letter, string place, object part, int row = -1)
    {
        if (ownLetters.TryGetValue(letter, out var pieces) || letters.letters.TryGetValue(letter, out pieces)) return pieces;
        Report($"The letter \"{letter}\" at {place} has no meaning: add it to {letters.Address}, or to the level's \"ownLetters\".",
            part, row);
        return [];
    }

    string? ValuesOf(string letter) => values.GetValueOrDefault(letter) ?? letters.values.GetValueOrDefault(letter);

    void DrawWalls()
    {
        var drawn = new List<LevelWall>();
        for (int y = 0; y < walls.Count; y++)
        {
            for (int x = 0; x < Width; x++)
            {
                char edge = walls[y][x];
                if (edge is WallBelow or WallOnBoth) drawn.Add(new LevelWall { Position = ToLevel(new Int2(x, y)), Horizontal = true });
                if (edge is WallAtRight or WallOnBoth) drawn.Add(new LevelWall { Position = ToLevel(new Int2(x, y)) });
                if (edge is not (WallBelow or WallAtRight or WallOnBoth or Nothing or NoSquare))
                    Report($"\"{edge}\" at {Place(new Int2(x, y))} of walls isn't a wall: write {WallBelow} below the square, "
                        + $"{WallAtRight} at its right, {WallOnBoth} for both or {Nothing} for none.", walls, y);
            }
        }
        Walls = [.. drawn];
    }

    IEnumerable<Int2> MarkedSquares(string marksWanted)
    {
        for (int x = 0; x < Width; x++)
            for (int y = 0; y < marks.Count; y++)
                if (marksWanted.Contains(marks[y][x])) yield return new Int2(x, y);
    }

    static AvailableColour[] ToWeights(Dictionary<TileColour, float> weights) =>
        [.. weights.Select(entry => new AvailableColour { Colour = entry.Key, AmountAvailable = entry.Value })];

    static string Place(Int2 square) => $"row {square.Y + 1}, column {square.X + 1}";

    const string All = "all";

    void MakeGoals()
    {
        var made = MakeGoals(goals);
        var windows = new List<LevelSection>();
        foreach (var section in sections)
        {
            if (section.column < 0 || section.column >= Width || section.row < 0 || section.row >= Height)
                Report($"A section begins at column {section.column} and row {section.row}, counted from 0: "
                    + $"the board has {Width} columns and {Height} rows.", section);
            var conditions = new List<SectionProgressionCondition>();
            foreach (var goal in MakeGoals(section.goals))
            {
                made.Add(goal);
                conditions.Add(new CompleteGoal_Condition { Goal = goal });
            }
            if (section.drops > 0) conditions.Add(new DropGravityCollectable_Condition { dropCount = section.drops });
            // A section starts one square earlier, at its border. The board later adds its own height and subtracts a section's.
            var window = new LevelSection(new Int2(section.column - 1, section.row - 1 - Height + BoardState.SectionSize.Y));
            window.SetConditions([.. conditions]);
            windows.Add(window);
        }
        if (made.Count == 0 && !InfiniteTurns) Report("The level can't be won: write what to collect under \"goals\", such as \"r\": 20.");
        Goals = [.. made];
        Sections = [.. windows];
    }

    /// <summary>Creates one goal for each goal class among the letters.</summary>
    List<Goal> MakeGoals(Dictionary<string, string> wanted)
    {
        var made = new List<Goal>();
        foreach (var (letter, amount) in wanted)
        {
            var pieces = PiecesOf(letter, "goals", wanted);
            if (pieces.Count != 1)
            {
                if (pieces.Count > 1)
                    Report($"The goal \"{letter}\" stands for {pieces.Count} pieces: give the one you mean a letter of its own.",
                        wanted);
                continue;
            }
            var factory = pieces[0];
            var goalClass = GoalClassOf(ref factory, ValuesOf(letter));
            int count = CountWanted(wanted, letter, goalClass, factory);
            if (count < 1) continue;
            var goal = made.Find(goal => goal.GetType() == goalClass);
            if (goal is null) made.Add(goal = CreateGoal(goalClass));
            goal.AddToGoal(factory, count);
        }
        return made;
    }

    int CountWanted(Dictionary<string, string> wanted, string letter, Type goalClass, BaseFactory factory)
    {
        string amount = wanted[letter];
        if (int.TryParse(amount, out int count) && count > 0) return count;
        if (amount != All)
        {
            Report($"The goal \"{letter}\" asks for \"{amount}\": write a number above 0, or \"{All}\".", wanted);
            return 0;
        }
        // The same total that goal validation expects.
        if (GetPotentialGoals().TryGetValue(goalClass, out var potential))
        {
            var sample = CreateGoal(goalClass);
            sample.AddToGoal(factory, 1);
            count = potential.goal.CountOf(sample);
        }
        if (count < 1) Report($"The goal \"{letter}\" asks for all of {factory.Name}, but there are none in the level.", wanted);
        return count;
    }

    Type GoalClassOf(ref BaseFactory factory, string? parameters)
    {
        ILevelTileCell entry = factory is CellFactory cell
            ? new LevelCell { Cell = cell, Parameters = parameters }
            : new LevelTile { Tile = (TileFactory)factory, Parameters = parameters };
        factory.Archetype.GetGoalContribution(out _, out var goalClass, ref factory, out _, this, entry);
        return goalClass ?? (factory is CellFactory ? typeof(CollectCells_Goal) : typeof(CollectTiles_Goal));
    }

    /// <summary>Lower than any priority that levels give their own spawners.</summary>
    const int RefillPriority = -100;

    void PlaceSpawners()
    {
        var placed = new List<Spawner?>();
        foreach (var spawner in deliveries.Select(MakeSpawner).Concat(Spawners))
        {
            if (spawner?.spawnerArchetype is not { } kind)
            {
                Report("A spawner has no \"spawnerArchetype\": add one.");
                continue;
            }
            if (spawner.GetType() != kind.GetSpawnerType())
                Report($"The spawner of {kind.Name} is a {spawner.GetType().Name}: write \"class\": \"{kind.GetSpawnerType().Name}\".");
            if (spawner.ValidateSpawner() is { Length: > 0 } fault) Report($"The spawner of {kind.Name}: {fault}");
            spawner.EntryRegions = new BoardRegion(spawner.feeds.Length == 0 ? TopSquares() : [.. MarkedSquares(spawner.feeds)], Int2.Zero);
            if (spawner.EntryRegions.Points!.Length == 0)
                Report($"The spawner of {kind.Name} feeds no square: \"marks\" contains none of \"{spawner.feeds}\".");
            placed.Add(spawner);
        }
        if (refills)
        {
            var refill = (Spawner)Activator.CreateInstance(letters.spawner.GetSpawnerType())!;
            refill.SpawnerArchetype = letters.spawner;
            refill.Priority = RefillPriority;
            refill.EntryRegions = new BoardRegion(TopSquares(), Int2.Zero);
            placed.Add(refill);
        }
        Spawners = [.. placed];
    }

    Spawner MakeSpawner(DrawnDelivery delivery)
    {
        if (delivery.pieces.Length == 0 || delivery.times is < 1 or > DrawnDelivery.MostTimes)
            Report($"A delivery needs letters under \"pieces\", and \"times\" from 1 to {DrawnDelivery.MostTimes}.", delivery);
        var round = delivery.pieces.Select(letter => DeliveredTile(letter.ToString())).ToList();
        var rounds = Enumerable.Repeat(round, Math.Clamp(delivery.times, 0, DrawnDelivery.MostTimes));
        return new Scripted_Spawner
        {
            spawnerArchetype = letters.deliverer, feeds = delivery.feeds, spawnList = [.. rounds.SelectMany(tiles => tiles)],
        };
    }

    TileFactory DeliveredTile(string letter)
    {
        var pieces = PiecesOf(letter, "deliveries", deliveries);
        if (pieces is [TileFactory { Parameters.Count: 0 } tile]) return tile;
        if (pieces.Count > 0) Report($"\"{letter}\" can't be delivered: name one tile that takes no placement values.", deliveries);
        return letters.filler;
    }

    /// <summary>The highest square of each column.</summary>
    Int2[] TopSquares() =>
        [.. Enumerable.Range(0, Width).Select(x => new Int2(x, board.FindIndex(row => row[x] != NoSquare))).Where(square => square.Y >= 0)];
}

/// <summary>A section of a drawn level: up to 13 columns and 10 rows, played until its conditions are met.</summary>
public sealed class DrawnSection
{
    /// <summary>Its first playable column and row, counted from 0 in the drawing.</summary>
    public int column, row;

    /// <summary>What to collect, written as in the level. Counted only while the section is in play.</summary>
    public Dictionary<string, string> goals = [];

    /// <summary>How many collectables must reach its last row.</summary>
    public int drops;
}

/// <summary>A scripted spawner written as letters.</summary>
public sealed class DrawnDelivery
{
    internal const int MostTimes = 100;

    /// <summary>One letter per tile, in spawn order.</summary>
    public string pieces = "";

    /// <summary>How many times the sequence is spawned.</summary>
    public int times = 1;

    /// <inheritdoc cref="Spawner.feeds"/>
    public string feeds = "";
}

/// <summary>The meaning of letters, shared by all drawn levels.</summary>
public class LevelLetters : SettingsAsset
{
    /// <summary>The cell for squares that have no other on the lowest layer.</summary>
    public CellFactory ground = null!;

    /// <summary>The tile for squares whose letters name none.</summary>
    public TileFactory filler = null!;

    /// <summary>Refills every level from the top.</summary>
    public BaseSpawnerArchetype spawner = null!;

    /// <summary>Spawns what levels list under "deliveries".</summary>
    public Scripted_SpawnerArchetype deliverer = null!;

    /// <summary>The pieces that each letter puts on its square.</summary>
    public Dictionary<string, List<BaseFactory>> letters = [];

    /// <summary>Placement values for letters whose piece takes any, separated by "/".</summary>
    public Dictionary<string, string> values = [];
}
