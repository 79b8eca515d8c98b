using System.Diagnostics;
using Veyra.Server;

namespace Bench;

/// <summary>Starts the real program in its window, and reads from its log when the first screen has appeared.</summary>
static class StartSpeed
{
    const int Runs = 5;

    [Measurement("start", "the time from launching a published build to the title and to home; needs Linux and a display", "PROGRAM [gl]")]
    static void Run(string[] arguments)
    {
        // On other systems the program can't be kept away from the player's own saves.
        if (!OperatingSystem.IsLinux()) throw new PlatformNotSupportedException("The start is measured on Linux only.");
        string program = arguments.FirstOrDefault(File.Exists) ?? throw new ArgumentException("Name the published program's file.");
        string drawing = arguments.Contains("gl") ? "opengl" : "software";
        var folder = Directory.CreateTempSubdirectory("bench-");
        try
        {
            Report("the very first start", "the title", 1);
            Report("a new player", "the title", Runs);
            SaveReturningPlayer(Path.Combine(folder.FullName, "data", "Veyra"));
            Report("a returning player", "home", Runs);
        }
        finally { folder.Delete(recursive: true); }

        void Report(string who, string place, int runs)
        {
            double[] times = [.. Enumerable.Range(0, runs).Select(_ => SecondsTo(place, program, drawing, folder.FullName)).Order()];
            Console.WriteLine($"{$"{who}, to {place}",-36} median {times[runs / 2]:F2} s, from {times[0]:F2} to {times[^1]:F2} s");
        }
    }

    static double SecondsTo(string place, string program, string drawing, string folder)
    {
        var start = new ProcessStartInfo(Path.GetFullPath(program), ["--drawing", drawing, "--exit-after", "3"])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            Environment = { ["XDG_DATA_HOME"] = Path.Combine(folder, "data"), ["XDG_CACHE_HOME"] = Path.Combine(folder, "cache") },
        };
        var watch = Stopwatch.StartNew();
        using var game = Process.Start(start)!;
        game.BeginErrorReadLine();
        double? seconds = null;
        // It exits by itself, leaving behind the caches that speed up the next start.
        while (game.StandardOutput.ReadLine() is { } line)
            if (line == $"Arrived at {place}") seconds = watch.Elapsed.TotalSeconds;
        game.WaitForExit();
        return seconds ?? throw new InvalidOperationException($"The program ended without arriving at {place}.");
    }

    static void SaveReturningPlayer(string dataFolder)
    {
        EngineLog.WritesToTerminal = false;
        AppFolders.Use(dataFolder, null);
        using var stage = new Stage([]);
        ServerConnection.OpenOnDevice();
        ServerConnection.Embedded.Options = ServerConnection.Embedded.Options with { EverybodyIsDeveloper = true };
        stage.StartGame();
        HomeFrames.MoveOn(ServerService.User);
        var saving = ServerService.User.SaveAllUserFilesAsync("Measuring the start");
        stage.StepUntil(() => saving.IsCompleted);
        saving.GetAwaiter().GetResult();
        GameLoop.Close();
        ServerConnection.Close();
    }
}
