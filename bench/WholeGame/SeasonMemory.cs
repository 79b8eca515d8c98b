using System.Diagnostics;
using SDL;
using Veyra.Tests.WholeGame;

namespace Bench;

/// <summary>
/// The tests' player goes through the season, and about one frame a second is rendered at full size. A silent device plays the sounds, all
/// of them synthesised on the way, as at the very first start.
/// </summary>
sealed class SeasonMemory : SeasonPlayer
{
    const int LevelsBetweenLines = 10, LooksForAFrame = 3;

    /// <summary>Memory grows as long as there is new content. Growth over the endless levels is a leak.</summary>
    const int LastLevel = 130;

    long most;
    int nextLine = LevelsBetweenLines;

    /// <summary>A restart would be a new process, and only a long session shows whether memory creeps up.</summary>
    protected override bool ClosesTheGame => false;

    [Measurement("season", "memory from the title far into the competition; it must stay below 500 MB and not creep up", "[gl]")]
    static void Run(string[] arguments)
    {
        using var player = new SeasonMemory();
        using var stage = new Stage(arguments, isFullSize: true);
        var (target, looks) = (Display.Target, 0);
        Display.Target = null;
        SDL3.SDL_SetHint(SDL3.SDL_HINT_AUDIO_DRIVER, "dummy");
        Console.WriteLine("up to level   at most    of it managed   pictures");
        player.PlayUntil(() =>
        {
            if (looks == 0) OpenSoundDevice();
            Display.Target = ++looks % LooksForAFrame == 0 ? target : null;
            stage.Step();
            Display.Target = null;
            return player.NoteMemory();
        });
        using var process = Process.GetCurrentProcess();
        Console.WriteLine($"At most {process.PeakWorkingSet64 >> 20} MB.");
    }

    /// <summary>Sounds are synthesised in the background, though everything else runs inline here.</summary>
    static void OpenSoundDevice()
    {
        Background.RunsInline = false;
        if (!Audio.OpenDevice()) throw new InvalidOperationException("Without a device for sound there is too little to measure.");
        Background.RunsInline = true;
    }

    /// <returns>Whether the last level has been played.</returns>
    bool NoteMemory()
    {
        most = Math.Max(most, Environment.WorkingSet);
        if (User.CoreData.Match3Level + Math.Max(User.CoreData.EndlessMatch3Level - 1, 0) <= nextLine) return false;
        Console.WriteLine($"{nextLine,11} {most >> 20,6} MB {GC.GetTotalMemory(true) >> 20,13} MB {Rasters.Bytes >> 20,7} MB");
        (most, nextLine) = (0, nextLine + LevelsBetweenLines);
        return nextLine > LastLevel;
    }
}
