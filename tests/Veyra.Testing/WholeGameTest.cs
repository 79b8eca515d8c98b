using System.Numerics;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Match3;
using Veyra.Tests.Shell;
using Veyra.UI;

namespace Veyra.Tests.WholeGame;

/// <summary>Plays for a long time, with pointer and keys alone, and remembers its latest actions for failure messages.</summary>
public abstract class WholeGameTest : LessonTest
{
    /// <summary>In seconds. The longest frame that the window ever takes.</summary>
    protected const float LongestFrame = 0.1f;

    const int DoingsKept = 25;

    readonly Queue<string> doings = new();

    protected static Match3Service Match3 => Service.Get<Match3Service>();

    protected static bool IsTaught => Service.Get<IFTUEService>().FTUEActive;

    protected static bool IsCovered => Service.Get<ILoadingTransitionService>().IsCovering;

    protected static bool IsAtHome => FSM_HubWorld.CompletelyInMainMenu && ModalPanel.Top is null && !IsTaught && !IsCovered;

    protected static bool IsOnBoard => GameFSM.FSM.CurrentStatePath.EndsWith("PlayLevel") && Match3.BoardController != null;

    protected static Vector2 Middle => new(Screen.Width / 2f, Screen.Height / 2f);

    private protected void Click(Control control)
    {
        Note($"click {control}");
        ClickAt(control.Point);
    }

    protected static void ClickAt(Vector2 point) => Mouse.Click(point, framesAfter: 1, frame: 0.03f);

    /// <returns>False while Ines says nothing.</returns>
    protected bool FollowTheHand()
    {
        if (!InesSpeaks || ModalPanel.Top is { IsAlert: true }) return false;
        Note($"follow the lesson {Tutorial.ActiveFTUE}");
        if (ActiveStep is { } step) Obey(step);
        return true;
    }

    /// <summary>Makes a move on the board with the pointer.</summary>
    protected void Make(AIMove move)
    {
        Note($"move {move}");
        static Vector2 PointOf(Int2 square) => Camera.Main!.WorldToScreen(Match3.BoardUI!.BoardToWorldPosition(square));
        var (from, to) = (PointOf(move.TileA), PointOf(move.Type == AIMove.MoveType.TapTile ? move.TileA : move.TileB));
        if (User.SecondaryData.Match3TapControlScheme && from != to)
        {
            Stroke(from, from);
            Stroke(to, to);
        }
        else Stroke(from, to);
    }

    static void Stroke(Vector2 from, Vector2 to) => Mouse.Drag(from, to, frame: 0.03f);

    protected static AIMove? FindMove(AIMoveSearchType search) => Match3.BoardController is { BoardState.AtRest: true } rules
        ? new Match3AI(rules.Clone()).GetPossibleMove(search)
        : null;

    /// <summary>Reaches a level's goals without playing. Everything after that is as in any win.</summary>
    protected void ReachGoals()
    {
        Note($"reach the goals of level {User.CoreData.Match3Level}");
        foreach (var goal in Match3.BoardController!.Goals) goal.InstantlyCompleteGoal();
    }

    protected void Note(string doing)
    {
        doings.Enqueue($"{Clock.UnscaledTime:0.0} s, {GameFSM.FSM.CurrentStatePath}: {doing}");
        if (doings.Count > DoingsKept) doings.Dequeue();
    }

    protected void Fail(string why)
    {
        Snap($"failed-{GetType().Name}-{Guid.NewGuid():N}");
        Assert.Fail($"{why}\n{Sight.Describe()}\nLast doings:\n  {string.Join("\n  ", doings)}");
    }

    /// <param name="isExpected">Errors that the test has provoked.</param>
    protected void RefuseErrorsAndBrokenTexts(Func<LogLine, bool>? isExpected = null)
    {
        if (Log.Find(line => line.Kind > LogKind.Warning && isExpected?.Invoke(line) != true) is { Message: not null } error)
            Fail("An error was logged: "
                + $"{error.Message}\n{string.Join('\n', error.Stack.Split('\n').Where(frame => frame.Contains("at Veyra.")).Take(6))}");
        Log.Clear();
        if (Sight.BrokenTexts().FirstOrDefault() is { } text) Fail($"A text is broken: {text}");
        AssertLabelsFit();
    }

    /// <summary>Checks that the game's purse matches the server's.</summary>
    protected static void AssertPurseAddsUp() => OnServer(User.UserData.UserMasterId, call =>
        Assert.Equal((call.Inventory.BalanceOf("CN"), call.Inventory.BalanceOf("GM"), call.Inventory.BalanceOf("ST")),
            (User.Currency.Coins, User.Currency.CoinTokens, User.Currency.Stars)));
}
