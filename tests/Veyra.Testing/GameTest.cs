using Engine.Tests;
using Larkspur.Events;
using Veyra.Events;

namespace Veyra.Tests;

/// <summary>
/// Starts each test with a fresh game on its real content, as a new process would. Background work runs inline and chance is seeded, so
/// that failures are reproducible.
/// </summary>
[Collection(RunningGame)]
public abstract class GameTest : EngineTest
{
    /// <summary>The collection of all tests that run the game.</summary>
    public const string RunningGame = nameof(RunningGame);

    static List<LogLine> runningLog = [];

    protected GameTest() : base(typeof(EventManager).Assembly, typeof(GoalCompletedEvent).Assembly)
    {
        runningLog = Log;
        Background.RunsInline = true;
        Chance.Seed(int.TryParse(Environment.GetEnvironmentVariable("SEED"), out int seed) ? seed : 1);
        ContentCatalogue.Open(GameContent.Folder);
    }

    /// <summary>The first errors in the log, one per line: they usually explain why something didn't happen.</summary>
    protected static string Troubles => string.Concat(runningLog.Where(line => line.Kind > LogKind.Warning).Take(5)
        .Select(line => $"\n{line.Message} {line.Stack.Split('\n').FirstOrDefault(frame => frame.Contains("at Veyra."))}"));

    /// <summary>Runs frames until the condition holds; the test fails after <paramref name="frames"/>.</summary>
    protected static void StepUntil(Func<bool> condition, int frames = 600, float seconds = 1 / 60f)
    {
        for (int i = 0; i < frames && !condition(); i++) Step(seconds: seconds);
        if (!condition()) Assert.Fail($"It didn't happen in {frames} frames.{Troubles}");
        AssertLabelsFit();
    }

    /// <summary>Runs after every wait, so the texts of any screen that a test reaches are checked too.</summary>
    protected static void AssertLabelsFit()
    {
        if (LabelFit.FindFaults() is { Count: > 0 } faults) Assert.Fail($"Texts don't fit:\n{string.Join('\n', faults)}");
    }

    public override void Dispose()
    {
        base.Dispose();
        Background.RunsInline = false;
        ContentCatalogue.Open(GameContent.Folder);
        GC.SuppressFinalize(this);
    }
}
