using Veyra.Tests.WholeGame;

namespace Bench;

/// <summary>The tests' player goes through the season, and about one frame of each second is drawn in full size.</summary>
sealed class SeasonMemory : SeasonPlayer
{
    const int LevelsBetweenLines = 10, LooksForAFrame = 3;

    /// <summary>Memory grows while there is new content to meet. What still grows over the endless levels is a leak.</summary>
    const int LastLevel = 130;

    long most, mostOfAll;
    int nextLine = LevelsBetweenLines;

    /// <summary>A new start would be a new process: one sitting is what shows whether memory creeps.</summary>
    protected override bool ClosesTheGame => false;

    [Measurement("season", "memory from the title far into the competition, which has to stay below 500 MB and not creep", "[gl]")]
    static void Run(string[] arguments)
    {
        using var player = new SeasonMemory();
        using var stage = new Stage(arguments, isFullSize: true);
        var (target, looks) = (Display.Target, 0);
        Display.Target = null;
        Console.WriteLine("up to level   at most    of it managed   pictures");
        player.PlayUntil(() =>
        {
            Display.Target = ++looks % LooksForAFrame == 0 ? target : null;
            stage.Step();
            Display.Target = null;
            return player.NoteMemory();
        });
        Console.WriteLine($"At most {player.mostOfAll >> 20} MB.");
    }

    /// <returns>Whether the last level has been played.</returns>
    bool NoteMemory()
    {
        most = Math.Max(most, Environment.WorkingSet);
        if (User.CoreData.Match3Level + Math.Max(User.CoreData.EndlessMatch3Level - 1, 0) <= nextLine) return false;
        Console.WriteLine($"{nextLine,11} {most >> 20,6} MB {GC.GetTotalMemory(true) >> 20,13} MB {Rasters.Bytes >> 20,7} MB");
        (mostOfAll, most, nextLine) = (Math.Max(mostOfAll, most), 0, nextLine + LevelsBetweenLines);
        return nextLine > LastLevel;
    }
}
