using Veyra.Match3;

namespace Veyra.Tests.Match3;

/// <summary>
/// Boards as rows of letters, one per square: the gems r g b y p (pink) u (purple) o, "." for an empty square and "#" for no square at all.
/// Tests can add letters for other factories.
/// </summary>
sealed class TextBoard
{
    public const char Empty = '.', NoCell = '#';

    readonly Dictionary<char, (TileFactory Factory, string? Parameters)> tiles = [];
    readonly Dictionary<char, (CellFactory Factory, string? Parameters)> cells = [];

    public TextBoard()
    {
        Gems = SettingsAsset.Create<StandardColour_TileArchetype>("Gem");
        Gems.tags.Add(TileTag.StandardColour);
        Gems.fullyDestroyedByStapler = false;
        foreach (var (letter, colour) in new[]
        {
            ('r', TileColour.Red), ('g', TileColour.Green), ('b', TileColour.Blue), ('y', TileColour.Yellow),
            ('p', TileColour.Pink), ('u', TileColour.Purple), ('o', TileColour.Orange),
        })
        {
            var gem = SettingsAsset.Create<StandardColour_TileFactory>(colour.ToString());
            gem.TileArchetype = Gems;
            gem.colour = colour;
            tiles[letter] = (gem, null);
        }
        Floor = SettingsAsset.Create<Standard_CellFactory>("Floor");
        Floor.CellArchetype = SettingsAsset.Create<Standard_CellArchetype>("Floor");
    }

    public StandardColour_TileArchetype Gems { get; }

    /// <summary>The cell under every square, unless the letter there has its own.</summary>
    public Standard_CellFactory Floor { get; }

    /// <summary>The factory of a letter.</summary>
    public TileFactory this[char letter] => tiles[letter].Factory;

    /// <summary>Adds a letter for tiles.</summary>
    public TextBoard With(char letter, TileFactory factory, string? parameters = null)
    {
        tiles[letter] = (factory, parameters);
        return this;
    }

    /// <summary>Adds a letter for cells: instead of the floor in the rows of tiles, or above it in the rows of layers.</summary>
    public TextBoard With(char letter, CellFactory factory, string? parameters = null)
    {
        cells[letter] = (factory, parameters);
        return this;
    }

    /// <summary>A plain tile with its own archetype, for letters that need no class.</summary>
    public static Standard_TileFactory Plain(string name, Action<Standard_TileArchetype>? settings = null,
        int health = 1, Int2? size = null)
    {
        var kind = SettingsAsset.Create<Standard_TileArchetype>(name);
        settings?.Invoke(kind);
        var factory = SettingsAsset.Create<Standard_TileFactory>(name);
        factory.TileArchetype = kind;
        factory.startingHealth = health;
        factory.size = size ?? Int2.One;
        return factory;
    }

    /// <summary>A plain cell with its own archetype.</summary>
    public static Standard_CellFactory PlainCell(string name, Action<Standard_CellArchetype>? settings = null, int health = 1,
        Direction gravity = Direction.Down)
    {
        var kind = SettingsAsset.Create<Standard_CellArchetype>(name);
        settings?.Invoke(kind);
        var factory = SettingsAsset.Create<Standard_CellFactory>(name);
        factory.CellArchetype = kind;
        factory.startingHealth = health;
        factory.gravity = gravity;
        return factory;
    }

    /// <summary>Builds a board. Small ones are in play as a whole.</summary>
    /// <param name="rows">The tiles. A larger one goes on its bottom left square, with "." on the others.</param>
    /// <param name="feed">Letters of the tiles that enter at the top, in spawning order.</param>
    /// <param name="layers">Cells above the floor, with one text of rows per layer and "." for none.</param>
    /// <param name="view">The board's view; none by default.</param>
    public BoardState Build(string rows, string feed = "", uint seed = 1, string[]? layers = null, Goal[]? goals = null,
        LevelSection[]? sections = null, IBoardView? view = null, Int2[]? keptFromShuffles = null)
    {
        string[] lines = Lines(rows);
        int width = lines[0].Length, height = lines.Length;
        var cellGrid = new CellGrid(width, height, 1 + (layers?.Length ?? 0));
        for (int x = 0; x < width; x++)
        {
            for (int y = 0; y < height; y++)
            {
                if (lines[y][x] == NoCell) continue;
                var (factory, parameters) = cells.GetValueOrDefault(lines[y][x], (Floor, null));
                cellGrid[x, y, 0] = factory.CreateCell(new(x, y, 0), new() { Cell = factory, Parameters = parameters });
            }
        }
        for (int layer = 1; layer < cellGrid.Layers; layer++) PutLayer(cellGrid, Lines(layers![layer - 1]), layer);
        var colours =
            TileColourUtils.AllColours.Select(colour => new Match3Level.AvailableColour { Colour = colour, AmountAvailable = 1 }).ToArray();
        var board = new BoardState(cellGrid, new Grid<Tile?>(width, height), new Grid<bool>(width, height), new Grid<bool>(width, height),
            sections ?? [], keptFromShuffles ?? [], [new LetterSpawner(feed.Select(letter => this[letter]), width)], goals ?? [],
            new LevelProperties("Text", colours, colours, 0, false), view ?? new HiddenBoardView(), seed);
        for (int x = 0; x < width; x++)
            for (int y = 0; y < height; y++)
                if (tiles.ContainsKey(lines[y][x])) Put(board, lines[y][x], x, y);
        return board;
    }

    /// <summary>Puts a letter's tile on a square.</summary>
    public Tile Put(BoardState board, char letter, int x, int y)
    {
        var (factory, parameters) = tiles[letter];
        var tile = factory.CreateTile(new(x, y), board, new() { Tile = factory, Parameters = parameters });
        for (int right = 0; right < tile.Size.X; right++)
            for (int up = 0; up < tile.Size.Y; up++)
                board.Tiles[x + right, y - up] = tile;
        return tile;
    }

    /// <summary>The tiles of a board as rows of letters; "?" for a tile without a letter.</summary>
    public string Write(BoardState board)
    {
        var letters = tiles.ToDictionary(entry => entry.Key, entry =>
            entry.Value.Factory.CreateTile(Int2.Zero, board, new() { Tile = entry.Value.Factory, Parameters = entry.Value.Parameters }));
        return string.Join('\n', Enumerable.Range(0, board.Tiles.Height).Select(y =>
            string.Concat(Enumerable.Range(0, board.Tiles.Width).Select(x => LetterOf(board, x, y, letters)))));
    }

    /// <summary>Rows in the format of <see cref="Write"/>, whatever their indentation.</summary>
    public static string Rows(string rows) => string.Join('\n', Lines(rows));

    static string[] Lines(string rows) => rows.Split('\n', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);

    void PutLayer(CellGrid grid, string[] lines, int layer)
    {
        for (int x = 0; x < grid.Width; x++)
            for (int y = 0; y < grid.Height; y++)
                if (cells.TryGetValue(lines[y][x], out var cell))
                    grid[x, y, layer] =
                        cell.Factory.CreateCell(new(x, y, layer), new() { Cell = cell.Factory, Parameters = cell.Parameters });
    }

    static char LetterOf(BoardState board, int x, int y, Dictionary<char, Tile> letters)
    {
        if (board.Tiles[x, y] is not { } tile) return board.Positioning.CellExistsAtPosition(new(x, y)) ? Empty : NoCell;
        foreach (var (letter, sample) in letters)
            if (tile.TileArchetype == sample.TileArchetype && Code(tile) == Code(sample)) return letter;
        return '?';

        // The codes of matched gems end with a star.
        static string Code(Tile tile) => tile.TileArchetype.GetItemCode(tile).TrimEnd('*');
    }
}
