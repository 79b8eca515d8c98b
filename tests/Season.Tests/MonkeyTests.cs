using System.Numerics;
using Backend.Tests;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Match3;

namespace Veyra.Tests.WholeGame;

/// <summary>
/// Clicks, double-clicks, types and presses Escape at random, while calls are slow, fail or lose their answers. For long runs, set the
/// seeds and the number of actions: MONKEY=100-120x3000.
/// </summary>
public sealed class MonkeyTests : WholeGameTest
{
    /// <summary>Operations that deliberately quit the game or delete the player.</summary>
    static readonly string[] forbidden = ["UI_QuitApp", "UI_DeletePlayerAccount"];

    /// <summary>Ways out of a screen, most reliable first.</summary>
    static readonly string[] waysOut = ["UI_GiveUp", "UI_ExitLevel", "UI_Exit", "Close", "UI_ClaimButtonClicked", "UI_NextLevel"];

    /// <summary>Log messages that the monkey's own mishaps cause.</summary>
    static readonly string[] signsOfTheNetwork = ["As the test wanted it", "Received no data", "ServiceUnavailable"];

    /// <summary>Typed into any field: valid and invalid codes and names.</summary>
    static readonly string[] writings = ["ticket7", "Ada", "  ", "Zoë <b>", "no such code, and far too long for any field to hold"];

    readonly Dictionary<string, int> timesClicked = [];
    readonly List<(UnreliableTransport.HeldCall Call, double Until)> held = [];
    Random chance = null!;

    public static IEnumerable<object[]> Runs()
    {
        int[] wanted = [.. (Environment.GetEnvironmentVariable("MONKEY") ?? "1-2x300").Split('-', 'x').Select(int.Parse)];
        for (int seed = wanted[0]; seed <= wanted[1]; seed++) yield return [seed, wanted[2]];
    }

    [Theory]
    [MemberData(nameof(Runs))]
    public void Random_input_never_traps_the_player_or_corrupts_the_balance(int seed, int doings)
    {
        chance = new(seed);
        Chance.Seed(seed);
        StartGame(Somebody(seed));
        for (int i = 0; i < doings; i++)
        {
            if (chance.Next(12) == 0) PlanMishap();
            DoAnything();
            Pause(chance.Next(4) == 0 ? 0 : chance.Next(1, 9));
            if (GameLoop.IsQuitting) Fail("The game has quit.");
            RefuseErrorsAndBrokenTexts(IsOfTheNetwork);
        }
        Network.Mend();
        GoHome();
        if (IsAtHome && !Sight.Controls().Exists(control => control.Does("UI_SettingsButtonClicked"))) Fail("Home has lost its settings.");
        int level = User.CoreData.Match3Level;
        AssertPurseAddsUp();
        RestartGame();
        Assert.Equal(level, User.CoreData.Match3Level);
    }

    static Player Somebody(int seed) => (seed % 3) switch
    {
        0 => new() { TasksDone = 0, LessonsLeft = null },
        1 => new() { Level = 8, Chapter = 1, TasksDone = 1, Stars = 9, Coins = 3000, Credits = 60, AwaitsDailyReward = true },
        _ => new() { Level = seed % 2 == 0 ? 30 : Player.PastLastLevel, Chapter = 3, TasksDone = 1,
            Stars = 12, Coins = 9000, Credits = 400, MissingLives = 3 },
    };

    static bool IsOfTheNetwork(LogLine line) => signsOfTheNetwork.Any(line.Message.Contains);

    void DoAnything()
    {
        var controls = Sight.Controls().FindAll(control => !control.Does(forbidden));
        bool isBoardFree = IsOnBoard && !Panels.PanelIsActive(UIPopupIds.PopupCheckQuitApp);
        int roll = chance.Next(100);
        if (roll < 8)
        {
            Note("Escape");
            Press(Key.Escape);
        }
        else if (roll < 50 && IsTaught && FollowTheHand()) return;
        else if (roll < 12 && IsOnBoard && !IsTaught && !Service.Get<Match3BoosterService>().LevelLessonPending) ReachGoals();
        else if (roll < 60 && isBoardFree && FindMove(AIMoveSearchType.Random) is { } move) Make(move);
        else if (roll < 90 && controls.Count > 0)
        {
            // Curiosity takes it further than pure chance, which would spend its day in the store.
            var control = chance.GetItems(controls.ToArray(), 3).MinBy(one => timesClicked.GetValueOrDefault($"{one}"))!;
            timesClicked[$"{control}"] = timesClicked.GetValueOrDefault($"{control}") + 1;
            Click(control);
            if (control.Handler is InputField) Write(chance.GetItems(writings, 1)[0]);
            else if (chance.Next(5) == 0 && !IsForbiddenAt(control.Point)) ClickAt(control.Point);
        }
        else ClickAnywhere();
    }

    void Write(string text)
    {
        Note($"write \"{text}\"");
        InputFeed.Write(text);
        Step(2, LongestFrame);
        if (chance.Next(2) == 0) Press(Key.Enter);
    }

    void ClickAnywhere()
    {
        var point = new Vector2(chance.Next(Screen.Width), chance.Next(Screen.Height));
        Note($"click at {point}");
        if (!IsForbiddenAt(point)) ClickAt(point);
    }

    static bool IsForbiddenAt(Vector2 point) =>
        Canvases.HitTest(point, out _)?.GetComponentInParent<Button>() is { } button && new Control(button, point).Does(forbidden);

    /// <summary>Plans a mishap for the next call.</summary>
    void PlanMishap()
    {
        int kind = chance.Next(3);
        Note($"the next call {(kind == 0 ? "fails" : kind == 1 ? "loses its answer" : "is slow")}");
        if (kind == 0) Network.Fail(UnreliableTransport.AnyCall, times: chance.Next(1, 4));
        else if (kind == 1) Network.LoseAnswer(UnreliableTransport.AnyCall, times: chance.Next(1, 3));
        else held.Add((Network.HoldAnswer(UnreliableTransport.AnyCall), Clock.UnscaledTime + chance.Next(2, 12)));
    }

    void Pause(int frames)
    {
        Step(frames, LongestFrame);
        foreach (var slow in held.FindAll(slow => slow.Until < Clock.UnscaledTime))
        {
            held.Remove(slow);
            slow.Call.Release();
        }
    }

    /// <summary>Prefers ways out, but tries everything, as scenes and lessons have to be finished.</summary>
    void GoHome()
    {
        for (int tries = 0; !IsAtHome || held.Count > 0; tries++)
        {
            if (tries > 1500) Fail("There is no way home.");
            var controls = Sight.Controls();
            var wayOut = waysOut.Select(way => controls.Find(control => control.Does(way))).FirstOrDefault(control => control != null);
            if (IsAtHome) Note("wait for a slow call");
            else if (wayOut != null && chance.Next(4) > 0) Click(wayOut);
            else DoAnything();
            Pause(6);
            RefuseErrorsAndBrokenTexts(IsOfTheNetwork);
        }
        Pause(30);
    }
}
