namespace Veyra.Match3;

/// <summary>Asks the game to begin with a level, instead of where the player left off.</summary>
public static class LevelStart
{
    /// <summary>The number of the level; null begins as usual.</summary>
    public static int? Level { get; set; }

    /// <summary>Tiles are swapped by tapping them.</summary>
    public static bool UsesTaps { get; set; }

    /// <summary>The game makes all moves.</summary>
    public static bool PlaysItself { get; set; }

    [ProgramLoad]
    static void Init() => (Level, UsesTaps, PlaysItself) = (null, false, false);
}
