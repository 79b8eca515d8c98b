using System.Diagnostics;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Scripts;
using Veyra.Tutorial;

namespace Bench;

static class ShellSpeed
{
    const int Rounds = 2000;

    /// <summary>What the home screen checks on every refresh.</summary>
    static readonly string[] gates =
    [
        "DecorationEnabled", "MailboxEnabled", "CurrencyPackHubButtonsEnabled", "StoreNotifierEnabled", "SocialNotifierEnabled",
        "GoalsEnabled", "GoalsNotifierEnabled", "StylesUnlocked", "ShopUnlocked", "MailboxUnlocked", "DecorationUnlocked",
        "PulseMatch3Button",
    ];

    [Measurement("shell", "a dozen gates of the scripts, and the frames of transitions and of a lesson", "[gl]")]
    static void Run(string[] arguments)
    {
        using var stage = new Stage(arguments);
        stage.StartGame();
        var transitions = Service.Get<ILoadingTransitionService>();
        stage.StepUntil(() => !transitions.IsCovering);
        Console.WriteLine($"A dozen gates: {Enumerable.Range(0, Rounds).Select(_ => AskGates()).Order().ElementAt(Rounds / 2):F3} ms");

        stage.Report("the title at rest", 120);
        foreach (var type in Enum.GetValues<LoadingTransitionType>())
            stage.Report($"transitions, {type}", 1200, () =>
            {
                if (!transitions.IsCovering) transitions.ShowTransition(LoadingTransitionId.Other, type).Forget();
            });
        stage.StepUntil(() => !transitions.IsCovering);

        var veil = (PNL_Darkenator)Service.Get<UIPanelService>().Show(UIPanelIds.Darkenator);
        var squares = new Rectangle(-1.5f, 0, 3, 1);
        PNL_FTUE_Dialogue.ShowDialogue("Lesson_Swap", PNL_FTUE_Dialogue.DialoguePoisition.Bottom);
        veil.FocusWorldRects(squares, new(-0.5f, 0, 1, 2));
        veil.HandFTUE.ShowOnTarget(squares, FTUEHand.Gesture.SwipeDown);
        stage.Step(60);
        stage.Report("a lesson over the title", 300);
    }

    /// <returns>Milliseconds.</returns>
    static double AskGates()
    {
        long start = Stopwatch.GetTimestamp();
        foreach (string gate in gates) EmbeddedScriptService.ExecuteCustom<bool>(gate);
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }
}
