using static Veyra.Match3.LevelServices;

namespace Veyra.Match3;

/// <summary>Makes the game start with a given level instead of where the player left off.</summary>
/// <remarks>This moves the player there permanently, so use a temporary data folder.</remarks>
public static class LevelStart
{
    /// <summary>The number of the level; null to start as usual.</summary>
    public static int? Level { get; set; }

    /// <summary>Whether tiles are swapped by tapping.</summary>
    public static bool UsesTaps { get; set; }

    /// <summary>Whether the game makes all moves.</summary>
    public static bool PlaysItself { get; set; }

    /// <summary>Moves the player to the requested level, once.</summary>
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
