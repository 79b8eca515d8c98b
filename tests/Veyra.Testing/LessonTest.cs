using System.Numerics;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Tests.Match3;
using Veyra.Tutorial;

namespace Veyra.Tests.Shell;

/// <summary>Plays a pupil who sees only the veil's hole and the hand, and follows them.</summary>
public abstract class LessonTest : LevelFlowTest
{
    static readonly (int Width, int Height)[] windows = [(1440, 1080), (2520, 1080), (1920, 1080)];

    protected static FTUEService Tutorial => Service.Get<FTUEService>();

    protected static FTUEStep? ActiveStep => Tutorial.ActiveFTUESection?.ActiveStep;

    /// <summary>With or without the veil.</summary>
    protected static bool ShowsLine => Panels.PanelIsActive(UIPanelIds.FTUEDialogue) && !Tutorial.StandsAside;

    protected static bool InesSpeaks => ShowsLine && Veil.IsActiveAndEnabled;

    protected static string Line => PNL_FTUE_Dialogue.ActiveDialogueBox!.Text.GetComponent<Label>()!.Text;

    static PNL_Darkenator Veil => Panels.GetPanel<PNL_Darkenator>();

    /// <summary>Waits for a lesson and follows it to its end.</summary>
    /// <returns>What Ines said.</returns>
    protected static List<string> Follow(FTUESectionId lesson)
    {
        StepUntil(() => Tutorial.ActiveFTUE == lesson, seconds: LongFrame);
        List<string> lines = [];
        while (AwaitLine(lesson) is { } line)
        {
            lines.Add(line);
            Examine($"{lesson}-{lines.Count}");
            FinishStep();
        }
        Assert.True(Tutorial.HasCompletedFTUE(lesson));
        return lines;
    }

    /// <summary>Waits for a lesson that ends with a line, and follows it up to that line.</summary>
    protected static void FollowToLastLine(FTUESectionId lesson, bool examines = false)
    {
        StepUntil(() => Tutorial.ActiveFTUE == lesson, seconds: LongFrame);
        for (int number = 1; ; number++)
        {
            Assert.NotNull(AwaitLine(lesson));
            if (examines) Examine($"{lesson}-{number}");
            if (ActiveStep == Tutorial.ActiveFTUESection!.Steps[^1]) return;
            FinishStep();
        }
    }

    /// <summary>Null once the lesson is over.</summary>
    protected static string? AwaitLine(FTUESectionId lesson)
    {
        StepUntil(() => Tutorial.ActiveFTUE != lesson || InesSpeaks, seconds: LongFrame);
        if (Tutorial.ActiveFTUE != lesson) return null;
        Rest();
        return Line;
    }

    /// <summary>Checks line, hole and hand in windows of different shapes.</summary>
    internal static void Examine(string name)
    {
        foreach (var (width, height) in windows)
        {
            Screen.Resize(width, height);
            Pass(0.2f);
            if (width != 1920) Snap($"{name}-{width}");
            CheckWhatIsSeen($"{name}, \"{Line}\", {width} wide");
        }
    }

    /// <summary>Does what the hand shows, and waits for the step to end.</summary>
    protected static void FinishStep()
    {
        var step = ActiveStep!;
        Obey(step);
        StepUntil(() => ActiveStep != step, seconds: LongFrame);
    }

    protected static void Drag(Vector2 from, Vector2 to) => Mouse.Drag(Mouse.Over(new(from, 0)), Mouse.Over(new(to, 0)));

    static Rectangle? Hole => ((string[])["Hole", "Second hole"]).Select(name => (RectTransform)Veil.Transform.Find(name)!)
        .Where(hole => hole.Object.ActiveInHierarchy).Select(PNL_Darkenator.WorldArea)
        .Aggregate((Rectangle?)null, (all, one) => all?.Union(one) ?? one);

    protected static Vector2 Fingertip => new(Veil.HandFTUE.Transform.Position.X, Veil.HandFTUE.Transform.Position.Y);

    static void CheckWhatIsSeen(string where)
    {
        var (screen, line) = (Panels.UICamera!.WorldBounds, PNL_Darkenator.WorldArea(PNL_FTUE_Dialogue.ActiveDialogueBox!.Container.Rect!));
        Assert.True(screen.Contains(line.Min) && screen.Contains(line.Max), $"{where}: the line sticks out of the screen.");
        if (Hole is not { } hole) return;
        Assert.True(screen.Contains(hole.Center), $"{where}: the hole isn't on screen.");
        Assert.False(line.Overlaps(hole), $"{where}: the line covers what it speaks of.");
        Assert.True(!Veil.HandFTUE.IsShown || hole.Contains(Fingertip), $"{where}: the hand points beside the hole.");
    }

    protected static void Obey(FTUEStep step)
    {
        var half = Veil.HandFTUE.CurrentGesture switch
        {
            FTUEHand.Gesture.SwipeUp => Vector2.UnitY,
            FTUEHand.Gesture.SwipeDown => -Vector2.UnitY,
            FTUEHand.Gesture.SwipeLeft => -Vector2.UnitX,
            FTUEHand.Gesture.SwipeRight => Vector2.UnitX,
            _ => Vector2.Zero,
        } / 2;
        var at = step is WaitTap_FTUEStep or WaitCustomTrigger_FTUEStep ? Panels.UICamera!.WorldBounds.Inflate(-0.05f).Min
            : Veil.HandFTUE.IsShown ? Fingertip : Hole!.Value.Center;
        Drag(at - half, at + half);
    }
}
