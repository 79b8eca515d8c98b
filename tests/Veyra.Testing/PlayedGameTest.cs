using Larkspur.GameFramework;
using Larkspur.UIPanels;

namespace Veyra.Tests;

/// <summary>Plays a person who starts the game, and clicks and presses keys.</summary>
public abstract partial class PlayedGameTest : GameTest
{
    protected static UIPanelService Panels => Service.Get<UIPanelService>();

    protected static void Settle() => StepUntil(() => !Panels.PanelsAnimating);

    protected static void Press(Key key)
    {
        InputFeed.Press(key);
        InputFeed.Release(key);
        Step(1, 0.01f);
    }

    /// <summary>Clicks the button that carries these words.</summary>
    protected static void Click(string words)
    {
        var label = Scenes.FindAll<Label>().Single(l => l.Text == words && l.IsActiveAndEnabled);
        InputFeed.MovePointer(Panels.UICamera!.WorldToScreen(label.Transform.Position));
        InputFeed.PressPointer();
        Step(1, 0.01f);
        InputFeed.ReleasePointer();
        Step(2, 0.01f);
    }

    /// <summary>Writes what is seen as NAME.png into the folder that the variable SNAPS names; without it, does nothing.</summary>
    protected static void Snap(string name)
    {
        if (Environment.GetEnvironmentVariable("SNAPS") is not { Length: > 0 } folder) return;
        Directory.CreateDirectory(folder);
        File.WriteAllBytes(Path.Combine(folder, name + ".png"), Display.RenderToPicture().ToPng());
    }

    protected static IEnumerable<Label> Texts(string words) => Scenes.FindAll<Label>().Where(l => l.Text == words && l.IsActiveAndEnabled);
}
