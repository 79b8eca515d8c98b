using System.Globalization;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Widgets;
using Veyra.Core;
using Veyra.Events;
using static Veyra.Match3.LevelServices;

namespace Veyra.Match3;

/// <summary>
/// For testers: plays all levels in an endless loop, and fills the screen with any errors. Holding the mouse button as a level
/// ends skips ten.
/// </summary>
static class Match3StressTest
{
    const int SkippedLevels = 10;

    public static async Task Run()
    {
        EngineLog.Written += OnLogMessageReceivedThreaded;
        try
        {
            EngineLog.Info("Starting stress test, loading levels...");
            var levels = await LoadAll();
            EngineLog.Info($"Beginning stress test with {levels.Length} levels");
            for (int i = 0; ; i = i + 1 < levels.Length ? i + 1 : 0)
            {
                await Play(levels[i]);
                if (!Input.IsPointerHeld()) continue;
                EngineLog.Info($"Skipping {SkippedLevels} levels");
                i += SkippedLevels;
            }
        }
        catch (Exception error) when (error is not OperationCanceledException) { EngineLog.Exception(error); }
    }

    /// <summary>Completes with the next event of a type.</summary>
    static Task<T> WaitForEvent<T>() where T : struct
    {
        var next = new Pledge<T>();
        EventManager.Listen<T>(Hear);
        return next.Task;

        void Hear(object sender, T record)
        {
            EventManager.RemoveListener<T>(Hear);
            next.Keep(record);
        }
    }

    [ProgramLoad]
    static void StopListening() => EngineLog.Written -= OnLogMessageReceivedThreaded;

    static async Task<Match3Level[]> LoadAll()
    {
        var locations = await ContentCatalogue.FindLocationsAsync(Match3LevelService.LevelLabel);
        var inOrder = locations.DistinctBy(location => location.PrimaryKey).OrderBy(NumberOf);
        return await Task.WhenAll(inOrder.Select(location => VeyraAssets.LoadAssetAsync<Match3Level>(location)));

        static int NumberOf(ContentLocation level) => int.Parse(level.PrimaryKey.Split('_')[^1], CultureInfo.InvariantCulture);
    }

    static async Task Play(Match3Level level)
    {
        EngineLog.Info($"Testing level: {level.Name}");
        Levels.LoadLevel(level, false, 0);
        await GameFSM.FSM.ChangeStateAsync("Match3");
        LevelFlow.ToggleAI(true, AIMoveSearchType.BestForGoal);
        await Wait.Until(() => FSM_Match3.IsIn("PreGame"));
        await Wait.Frames(2);
        var end = WaitForEvent<LevelCompleteEvent>();
        await FSM_Match3.FSM.ChangeStateAsync("PlayLevel");
        if (!LevelFlow.LevelActive) throw new InvalidOperationException("The stress test has run out of hearts.");
        await end;
        await FSM_Match3.GoHome();
        await Wait.Frames(2);
    }

    /// <summary>Called on the thread that logged.</summary>
    static void OnLogMessageReceivedThreaded(LogLine line)
    {
        if (line.Kind is LogKind.Info or LogKind.Warning) return;
        MainThread.Post(() =>
        {
            string before = string.IsNullOrEmpty(FullScreenError.CurrentMessage) ? "Unhandled error:\n" : FullScreenError.CurrentMessage;
            FullScreenError.ShowErrorMessage($"{before}{line.Message}\n{line.Stack}\n");
        });
    }
}
