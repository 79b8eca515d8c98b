using Veyra.Match3;

namespace Veyra.Tests.Match3.Bombs;

/// <summary>
/// Boards on which nothing falls, so that every hit leaves its mark. Besides gems, there are the bombs h (homing), l (large), - and |
/// (rockets), @ (rainbow), the pieces X (stops damage), 2 (takes two hits), T (a goal's target), and the cell c (spreads with damage).
/// </summary>
sealed class BombBoard
{
    public readonly TextBoard Text = new();
    public readonly Bomb_TileArchetype Bombs = SettingsAsset.Create<Bomb_TileArchetype>("Bomb");

    public BombBoard()
    {
        Text.Gems.canFall = Bombs.canFall = false;
        Bombs.swapType = TileSwapType.SwapAlways;
        Bombs.tags.Add(TileTag.Bomb);
        Bombs.bombTileFactories = new()
        {
            HomingBombFactory = Add('h', BombType.Homing),
            LargeBombFactory = Add('l', BombType.Large),
            HorizontalRowBombFactory = Add('-', BombType.HorizontalRow),
            VerticalRowBombFactory = Add('|', BombType.VerticalRow),
            RainbowBombFactory = Add('@', BombType.Rainbow),
        };
        Text.With('X', TextBoard.Plain("Stop", kind => (kind.canFall, kind.preventBombDamagePropogation) = (false, true), 2));
        Text.With('2', TextBoard.Plain("Two hits", kind => kind.canFall = false, 2));
        Text.With('T', TextBoard.Plain("Target", kind => kind.canFall = false));
        Text.With('c', TextBoard.PlainCell("Spreading", kind => (kind.allowTiles, kind.tags) = (true, [CellTag.DamageSpreadable])));
    }

    /// <summary>Builds a board from rows separated by slashes, and starts it.</summary>
    /// <param name="layer">Cells above the floor, in rows like the tiles.</param>
    public BoardState Build(string rows, string? layer = null, Goal[]? goals = null, LevelSection[]? sections = null,
        IBoardView? view = null, uint seed = 1)
    {
        var board = Text.Build(
            Lines(rows), seed: seed, layers: layer is null ? null : [Lines(layer)], goals: goals, sections: sections, view: view);
        foreach (var goal in board.Goals) goal.OnLevelStart(board);
        return board;
    }

    /// <summary>Sets off the bomb on a square, alone or combined with another tile.</summary>
    public void Explode(BoardState board, Int2 at, Int2? other = null) =>
        Bombs.Explode((Bomb_Tile)board.Tiles[at]!, other is { } place ? board.Tiles[place] : null, board);

    /// <summary>A goal for a number of pieces of one letter.</summary>
    public Goal GoalOf(char letter, int count) => new CollectTiles_Goal { targetTiles = [new(Text[letter].tileArchetype, count)] };

    /// <summary>The board, with "*" for every tile that is leaving and "!" for one that was hit but stays.</summary>
    public string Show(BoardState board)
    {
        char[] letters = Text.Write(board).Replace('\n', '/').ToCharArray();
        foreach (var tile in board.AllTiles)
        {
            int at = tile.Position.Y * (board.Tiles.Width + 1) + tile.Position.X;
            if (tile.State is TileState.Destroyed or TileState.Matched) letters[at] = '*';
            else if (letters[at] is 'X' or '2' && tile.Health < 2) letters[at] = '!';
        }
        return new string(letters);
    }

    /// <summary>The squares that hold a spreading cell.</summary>
    public static string ShowSpread(BoardState board) => string.Join('/', Enumerable.Range(0, board.Tiles.Height).Select(y =>
        string.Concat(Enumerable.Range(0, board.Tiles.Width).Select(x => board.Cells[x, y, 1] is null ? '.' : 'c'))));

    static string Lines(string rows) => rows.Replace('/', '\n');

    Bomb_Factory Add(char letter, BombType type)
    {
        var factory = SettingsAsset.Create<Bomb_Factory>(type.ToString());
        factory.TileArchetype = Bombs;
        factory.bombType = type;
        Text.With(letter, factory);
        return factory;
    }
}
