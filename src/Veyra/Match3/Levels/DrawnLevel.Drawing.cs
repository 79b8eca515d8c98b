namespace Veyra.Match3;

partial class DrawnLevel
{
    /// <summary>What the frame of a section holds inside its border.</summary>
    static readonly int WidestBoard = BoardState.SectionSize.X - 2, HighestBoard = BoardState.SectionSize.Y - 2;

    [NotAuthored] readonly List<ContentException> faults = [];

    void Draw()
    {
        CheckSize("board", board);
        foreach (var layer in layers) CheckSize("a drawing of layers", layer);
        if (walls.Count > 0) CheckSize("walls", walls);
        if (marks.Count > 0) CheckSize("marks", marks);
        if (sections.Count == 0 && (Width > WidestBoard || Height > HighestBoard))
            Report($"A board of {Width} columns and {Height} rows is too large to be played at once ({WidestBoard} and {HighestBoard}): divide it with \"sections\".");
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

    void Report(string fault) => faults.Add(new ContentException(fault));

    /// <summary>All drawings cover the same squares, and the board has no empty margin: the game would cut it off.</summary>
    void CheckSize(string name, List<string> rows)
    {
        if (rows.Count != Height) Report($"{name} has {rows.Count} rows, and the board {Height}.");
        for (int y = 0; y < rows.Count; y++)
            if (rows[y].Length != Width) Report($"Row {y + 1} of {name}, \"{rows[y]}\", has {rows[y].Length} letters, and the first row of the board {Width}.");
        if (faults.Count > 0 || rows != board) return;
        if (IsEmpty(board[0]) || IsEmpty(board[^1]) || IsEmpty(board.Select(row => row[0])) || IsEmpty(board.Select(row => row[^1])))
            Report($"The board has an empty margin: leave out rows and columns at its edges that hold only \"{NoSquare}\".");

        static bool IsEmpty(IEnumerable<char> squares) => squares.All(letter => letter == NoSquare);
    }

    /// <summary>Drawings begin at the top; the places of a level count from the bottom.</summary>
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
        foreach (var (factory, parameters) in PiecesAt(square))
        {
            if (factory.ValidateParameters(parameters) is { } fault) Report($"{factory.Name} at {Place(square)}: {fault} Write them under \"values\".");
            if (factory is CellFactory cell)
            {
                if (ground.Exists(other => other.Position.Z == cell.Layer)) Report($"{cell.Name} at {Place(square)} lies on layer {cell.Layer}, and so does another cell there.");
                ground.Add(new LevelCell { Position = new Int3(ToLevel(square), cell.Layer), Cell = cell, Parameters = parameters });
            }
            else if (standing is null) standing = new LevelTile { Position = ToLevel(square), Tile = (TileFactory)factory, Parameters = parameters };
            else Report($"{factory.Name} at {Place(square)} stands on the same square as {standing.Value.Tile!.Name}.");
        }
        if (!ground.Exists(cell => cell.Position.Z == 0)) ground.Insert(0, new LevelCell { Position = new Int3(ToLevel(square), 0), Cell = letters.ground });
        if (standing is null && board[square.Y][square.X] != Nothing && ground.Exists(cell => cell.Cell!.CellArchetype.AllowTiles))
            standing = new LevelTile { Position = ToLevel(square), Tile = letters.filler };
        cells.AddRange(ground);
        if (standing is { } tile) tiles.Add(tile);
    }

    /// <summary>A piece of several squares reaches to the right and upwards, where nothing else may stand.</summary>
    void CheckLargePieces()
    {
        foreach (var large in Tiles)
        {
            if (large.Tile is not Standard_TileFactory { Size: var size } || size == Int2.One) continue;
            foreach (var other in Tiles)
            {
                var reach = other.Position - large.Position;
                if (reach != Int2.Zero && reach.X >= 0 && reach.Y >= 0 && reach.X < size.X && reach.Y < size.Y)
                    Report($"{other.Tile!.Name} at {Place(ToLevel(other.Position))} stands on a square that {large.Tile.Name} covers: write \"{Nothing}\" there.");
            }
        }
    }

    IEnumerable<(BaseFactory Factory, string? Parameters)> PiecesAt(Int2 square)
    {
        foreach (var drawing in layers.Prepend(board))
        {
            char letter = drawing[square.Y][square.X];
            if (letter == Nothing || (letter == NoSquare && drawing != board)) continue;
            foreach (var factory in PiecesOf(letter.ToString(), Place(square))) yield return (factory, factory.Parameters.Count > 0 ? ValuesOf(letter.ToString()) : null);
        }
    }

    List<BaseFactory> PiecesOf(string letter, string place)
    {
        if (ownLetters.TryGetValue(letter, out var pieces) || letters.letters.TryGetValue(letter, out pieces)) return pieces;
        Report($"The letter \"{letter}\" at {place} means nothing: add it to {letters.Address}, or to the level's \"ownLetters\".");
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
                    Report($"\"{edge}\" at {Place(new Int2(x, y))} of walls is no wall: write {WallBelow} below the square, {WallAtRight} at its right, {WallOnBoth} for both or {Nothing} for none.");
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
}
