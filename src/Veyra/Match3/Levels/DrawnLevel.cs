namespace Veyra.Match3;

/// <summary>
/// A level that people write and read as rows of letters. When it is loaded, it draws its entries from them. The guide to this
/// form is content/levels/README.md.
/// </summary>
public sealed partial class DrawnLevel : Match3Level
{
    const char NoSquare = '#', Nothing = '.', WallBelow = '_', WallAtRight = '|', WallOnBoth = 'J', KeptFromShuffles = '!';

    [Authored] internal LevelLetters letters = null!;

    /// <summary>Letters of this level alone.</summary>
    [Authored] internal Dictionary<string, List<BaseFactory>> ownLetters = [];

    /// <summary>Placement values of letters in this level.</summary>
    [Authored] internal Dictionary<string, string> values = [];

    /// <summary>The colours that fall in, with their weights.</summary>
    [Authored] internal Dictionary<TileColour, float> colours = [];

    /// <summary>The colours of the first filling, where they differ.</summary>
    [Authored] internal Dictionary<TileColour, float> firstColours = [];

    /// <summary>By letter, how many of what it stands for have to be collected: a number, or "all" that the level places.</summary>
    [Authored] internal Dictionary<string, string> goals = [];

    [Authored] internal List<string> board = [];

    /// <summary>More pieces on the same squares, a drawing for each.</summary>
    [Authored] internal List<List<string>> layers = [];

    /// <summary>Walls at the edges of squares.</summary>
    [Authored] internal List<string> walls = [];

    /// <summary>Letters by which spawners find their squares, and squares that are kept from shuffles.</summary>
    [Authored] internal List<string> marks = [];

    [Authored] internal List<DrawnSection> sections = [];

    /// <summary>Whether random gems fall in at the top, behind the level's own spawners.</summary>
    [Authored] internal bool refills = true;

    int Width => board[0].Length;

    int Height => board.Count;

    protected override void OnLoaded()
    {
        // A level made by code has nothing to draw.
        if (board.Count == 0) return;
        Draw();
        if (faults.Count > 0) throw ContentException.Of(faults);
    }
}
