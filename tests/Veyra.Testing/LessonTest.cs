using System.Numerics;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Tests.Match3;
using Veyra.Tutorial;

namespace Veyra.Tests.Shell;

/// <summary>A pupil who sees only the hole and the hand, and does as they say.</summary>
public abstract class LessonTest : LevelFlowTest
{
    static readonly (int Width, int Height)[] windows = [(1440, 1080), (2520, 1080), (1920, 1080)];

    protected static FTUEService Tutorial => Service.Get<FTUEService>();

    protected static FTUEStep? ActiveStep => Tutorial.ActiveFTUESection?.ActiveStep;

    protected static bool InesSpeaks => Veil.IsActiveAndEnabled && Panels.PanelIsActive(UIPanelIds.FTUEDialogue);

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

    /// <summary>Null once the lesson is over.</summary>
    protected static string? AwaitLine(FTUESectionId lesson)
    {
        StepUntil(() => Tutorial.ActiveFTUE != lesson || InesSpeaks, seconds: LongFrame);
        if (Tutorial.ActiveFTUE != lesson) return null;
        Rest();
        return Line;
    }

    /// <summary>Looks at line, hole and hand in windows of every shape.</summary>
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

    protected static void Drag(Vector2 from, Vector2 to)
    {
        InputFeed.MovePointer(Panels.UICamera!.WorldToScreen(new(from, 0)));
        InputFeed.PressPointer();
        Frames(2);
        InputFeed.MovePointer(Panels.UICamera.WorldToScreen(new(to, 0)));
        Frames(2);
        InputFeed.ReleasePointer();
        Frames(2);
    }

    static Rectangle? Hole => ((string[])["Hole", "Second hole"]).Select(name => (RectTransform)Veil.Transform.Find(name)!)
        .Where(hole => hole.Object.ActiveInHierarchy).Select(PNL_Darkenator.WorldArea)
        .Aggregate((Rectangle?)null, (all, one) => all?.Union(one) ?? one);

    static Vector2 Fingertip => new(Veil.HandFTUE.Transform.Position.X, Veil.HandFTUE.Transform.Position.Y);

    static void CheckWhatIsSeen(string where)
    {
        var (screen, line) = (Panels.UICamera!.WorldBounds, PNL_Darkenator.WorldArea(PNL_FTUE_Dialogue.ActiveDialogueBox!.Container.Rect!));
        Assert.True(screen.Contains(line.Min) && screen.Contains(line.Max), $"{where}: the line sticks out of the screen.");
        // A line without a target is its own.
        if (Hole is not { } hole || Vector2.Distance(hole.Center, line.Center) < 0.01f) return;
        Assert.True(screen.Contains(hole.Center), $"{where}: the hole isn't on screen.");
        Assert.False(line.Contains(hole.Center), $"{where}: the line covers what it speaks of.");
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
        var at = step is WaitTap_FTUEStep ? Panels.UICamera!.WorldBounds.Inflate(-0.05f).Min
            : Veil.HandFTUE.IsShown ? Fingertip : Hole!.Value.Center;
        Drag(at - half, at + half);
    }
}
