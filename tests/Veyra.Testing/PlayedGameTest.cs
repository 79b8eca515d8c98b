using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;

namespace Veyra.Tests;

/// <summary>Simulates a person who starts the game, clicks and presses keys.</summary>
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

    /// <summary>Clicks the button with this text.</summary>
    protected static void Click(string words)
    {
        var label = Scenes.FindAll<Label>().Single(l => l.Text == words && l.IsActiveAndEnabled);
        Mouse.Click(label);
    }

    /// <summary>
    /// Saves a screenshot as NAME.png in the folder that the variable SNAPS names. If SHAPES names a language, adds the narrowest and the
    /// widest window in that language.
    /// </summary>
    protected static void Snap(string name)
    {
        if (Environment.GetEnvironmentVariable("SNAPS") is { Length: > 0 } folder) WritePictures(Directory.CreateDirectory(folder), name);
        AssertLabelsFit();
    }

    static void WritePictures(DirectoryInfo folder, string name)
    {
        void Write(string shape) =>
            File.WriteAllBytes(Path.Combine(folder.FullName, $"{name}{shape}.png"), Display.RenderToPicture().ToPng());
        static void Show(LocLanguages language, int width, int height)
        {
            if (Scenes.Find<LocManager>() != null) LocManager.SetLanguage(language).Forget();       // the tool for drawings has none
            Screen.Resize(width, height);
            Step(4, 0.0001f);
        }

        Write("");
        if (!Enum.TryParse(Environment.GetEnvironmentVariable("SHAPES"), out LocLanguages other)) return;
        var (language, width, height) = (LocManager.CurrentLanguage, Screen.Width, Screen.Height);
        Show(other, 960, 720);
        Write(".4x3");
        Show(other, 1680, 720);
        Write(".21x9");
        Show(language, width, height);
    }

    protected static IEnumerable<Label> Texts(string words) => Scenes.FindAll<Label>().Where(l => l.Text == words && l.IsActiveAndEnabled);
}
