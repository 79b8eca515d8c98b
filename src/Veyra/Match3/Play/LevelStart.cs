using static Veyra.Match3.LevelServices;

namespace Veyra.Match3;

/// <summary>Asks the game to begin with a level, instead of where the player left off.</summary>
/// <remarks>It moves the player there for good: use it with a data folder that is thrown away.</remarks>
public static class LevelStart
{
    /// <summary>The number of the level; null begins as usual.</summary>
    public static int? Level { get; set; }

    /// <summary>Tiles are swapped by tapping them.</summary>
    public static bool UsesTaps { get; set; }

    /// <summary>The game makes all moves.</summary>
    public static bool PlaysItself { get; set; }

    /// <summary>Moves the player to the level that was asked for, once.</summary>
    internal static async Task Apply()
    {
        if (Level is not { } wanted) return;
        Level = null;
        Player.CoreData.Match3Level = wanted;
        Player.SecondaryData.Match3TapControlScheme = UsesTaps;
        await Player.SaveCoreDataAsync("Start at a level");
    }

    [ProgramLoad]
    static void Init() => (Level, UsesTaps, PlaysItself) = (null, false, false);
}
