using System.Numerics;
using Larkspur.GameFramework;
using Veyra.EnvironmentCustomisation;
using Veyra.Match3;
using Veyra.Tests;
using Veyra.Tests.WholeGame;
using Veyra.UI;

namespace Bench;

/// <summary>
/// A returning player visits each part of the game for the first time since the start, at the window's frame rate and with real background
/// work. Frames are measured in wall-clock time, so waits for other threads count: run it on an idle machine. On a busy one, "own" measures
/// the main thread's CPU time instead. Players get code compiled ahead of time: unless the bench is published too, the first time of
/// everything is slower here.
/// </summary>
sealed class Tour(string[] arguments) : WholeGameTest
{
    const double LostAbove = 1000 / 60d, Patience = 60;
    const int FramesToLook = 60, FramesAtRest = 120;

    readonly Stage stage = new(arguments);
    readonly List<double> frames = [];

    static bool IsCalm => !IsCovered && !Panels.PanelsAnimating;

    [Measurement("tour", "home, wardrobe, level, win, story and decorating: frame times at rest, and dropped frames", "[gl] [own]")]
    static void Run(string[] arguments)
    {
        using var tour = new Tour(arguments);
        tour.Start();
        tour.Dress();
        tour.Win();
        tour.Read();
        tour.Decorate();
        Console.WriteLine("The second time:");
        tour.Dress();
        tour.Win();
        tour.stage.Dispose();
    }

    void Start()
    {
        Chance.Seed(1);
        Store(new Player { Level = 30, Chapter = 2, Stars = 9, Coins = 5000, Reputation = 300 });
        Background.RunsInline = false;
        stage.StartGame();
        GoHome();
        Watch(5 * FramesToLook);
        frames.Clear();
        stage.Report("home at rest", FramesAtRest);
    }

    void Dress()
    {
        Leg("into the wardrobe", () => Press("UI_StylesNavButtonPressed"));
        Leg("a shelf opens", () => Press("UI_StylesCategoryButtonPressed", shelf => shelf.Handler.Name == "Clothes"));
        Leg("four garments are tried", () =>
        {
            foreach (var garment in Sight.Controls().Where(control => control.Does("UI_OnStyleItemPressed")).TakeLast(4)) Press(garment);
        });
        stage.Report("the wardrobe at rest", FramesAtRest);
        Leg("back home", GoHome);
    }

    void Win()
    {
        Leg("to the case file", () => Press("UI_PlayButtonClicked"));
        Leg("play begins", () =>
        {
            Press("UI_StartLevel");
            Watch(3 * FramesToLook);
        });
        stage.Report("the level at rest", FramesAtRest);
        Leg("ten seconds of moves", () =>
        {
            Match3.BoardUI!.AISimulateStrategy = AIMoveSearchType.Random;
            Watch(10 * FramesToLook);
            Match3.BoardUI!.AISimulateStrategy = null;
        });
        Leg("the win and its bonus", () =>
        {
            ReachGoals();
            Watch(6 * FramesToLook);
        });
        Leg("the fee", () =>
        {
            Match3.SkipEOR();
            Watch(5 * FramesToLook);
        });
        Leg("back home", GoHome);
    }

    void Read()
    {
        Leg("to the tasks", () => Press("UI_OnClick"));
        Leg("a scene opens", () =>
        {
            Press("UI_TaskButtonClicked",
                task => task.Owner<UI_TaskButton>()!.TaskHierarchyStatus == UI_TaskButton.TaskHierarchyType.Normal);
            WatchUntil(() => GameFSM.FSM.IsInState("Narrative") && IsCalm);
        });
        stage.Report("a line waits", FramesAtRest);
        Leg("the scene is read", () =>
        {
            while (GameFSM.FSM.IsInState("Narrative"))
            {
                var answer = Sight.Controls().Find(control => control.Does("UI_WhenChoiceSelected", "UI_ClosePopup_Confirm"));
                ClickAndWatch(answer?.Point ?? Middle, FramesToLook / 3);
            }
        });
        Leg("back home", GoHome);
    }

    void Decorate()
    {
        Leg("to decorating", () => Press("UI_DecorationsButtonPressed"));
        Leg("gliding to a place", () =>
        {
            Service.Get<EnvironmentService>().FocusCamera(default, 3).Forget();
            Watch(2 * FramesToLook);
        });
        Leg("back home", GoHome);
    }

    void GoHome()
    {
        for (double end = Clock.RealTimeSinceStart + Patience; !IsAtHome;)
        {
            if (Clock.RealTimeSinceStart > end) Fail("The way home wasn't found.");
            var controls = IsCalm ? Sight.Controls() : [];
            string[] ways = ["UI_ExitLevel", "UI_ClaimReward", "UI_ClaimButtonClicked", "UI_CloseStylesPanel", "UI_GoOn"];
            if (controls.Find(control => control.Does(ways)) is { } way) ClickAndWatch(way.Point, FramesToLook / 2);
            else
            {
                if (IsCalm) InputFeed.Press(Key.Escape);
                InputFeed.Release(Key.Escape);
                Watch(FramesToLook / 2);
            }
        }
    }

    void Leg(string what, Action walk)
    {
        frames.Clear();
        walk();
        frames.Sort();
        Console.WriteLine($"{what,-28} median {frames[frames.Count / 2],5:F2} ms, slowest {frames[^1],6:F2} ms; "
            + $"{frames.Count(taken => taken > LostAbove)} of {frames.Count} frames lost");
    }

    void Press(string operation, Func<Control, bool>? fits = null)
    {
        var found = Sight.Controls().Find(control => control.Does(operation) && fits?.Invoke(control) != false);
        if (found is null) Fail($"Nothing on the screen does {operation}.");
        Press(found!);
    }

    void Press(Control control)
    {
        ClickAndWatch(control.Point, FramesToLook / 2);
        WatchUntil(() => IsCalm);
        Watch(FramesToLook);
    }

    void ClickAndWatch(Vector2 point, int count)
    {
        InputFeed.MovePointer(point);
        InputFeed.PressPointer();
        InputFeed.ReleasePointer();
        Watch(count);
    }

    void WatchUntil(Func<bool> condition)
    {
        for (double end = Clock.RealTimeSinceStart + Patience; !condition(); Watch(1))
            if (Clock.RealTimeSinceStart > end) Fail("What the tour waits for didn't happen.");
    }

    void Watch(int count)
    {
        for (int frame = 0; frame < count; frame++)
        {
            double due = Clock.RealTimeSinceStart + Stage.FrameSeconds;
            stage.Step();
            frames.Add(arguments.Contains("own") ? stage.LastFrameOfWork : stage.LastFrameByTheClock);
            Thread.Sleep(TimeSpan.FromSeconds(Math.Max(0, due - Clock.RealTimeSinceStart)));
        }
    }
}
