using System.Globalization;
using Engine;

namespace Larkspur.Widgets;

/// <summary>Marks where testers can skip ahead. Does nothing in the game.</summary>
public sealed class DebugFastForward : Component;

/// <summary>Marks a position for layout designers. Does nothing in the game.</summary>
public sealed class DrawHelper : Component;

/// <summary>Marks where testers see the frame rate. Does nothing in the game.</summary>
public sealed class Framerate : Component;

/// <summary>Counts the runs of a test at a low frame rate. Does nothing in the game.</summary>
public sealed class LowFPSTest : Component
{
    public int iterationCount = 300;
}

public static class RuntimeEditorTools
{
    /// <summary>Set by an editor to ask for a text. Receives a description and the current value.</summary>
    public static Func<string, string, Task<TextInputResponse>>? TextInputWindow { get; set; }

    [ProgramLoad]
    static void Init() => TextInputWindow = null;

    /// <summary>Asks for a text in an editor. The game has none, so nothing is ever saved there.</summary>
    public static Task<TextInputResponse> ShowTextInputWindow(string description, string currentValue) =>
        TextInputWindow?.Invoke(description, currentValue) ?? Task.FromResult(new TextInputResponse(false, null));
}

/// <inheritdoc cref="ScreenshotKeys"/>
public sealed class Screenshot : ScreenshotKeys;

/// <summary>Saves a screenshot when a tester presses a key. Disables itself, so that the game never does.</summary>
public abstract class ScreenshotKeys : Component
{
    /// <summary>Takes one screenshot for each of these that is held. If the list is empty, none has to be held.</summary>
    public List<Key> keyToHold = [Key.Shift];

    public Key keyToPress = Key.S;

    public int sizeMultiplier = 1;

    protected override void OnEnable() => Enabled = false;

    protected override void Update()
    {
        if (!Input.WasPressed(keyToPress)) return;
        int count = keyToHold.Count == 0 ? 1 : keyToHold.Count(Input.IsHeld);
        for (int i = 0; i < count; i++) Capture();
    }

    void Capture()
    {
        string path = Path.Combine(AppFolders.Data,
            $"Screenshot_{Clock.LocalNow.ToString("yyyyMMdd_HHmmss", CultureInfo.InvariantCulture)}.png");
        EngineLog.Info($"Screenshot saving to: {path}");
        var picture = Display.RenderToPicture(Math.Max(sizeMultiplier, 1));
        File.WriteAllBytes(path, picture.ToPng());
        Destroy(picture);
    }
}

public sealed record TextInputResponse(bool Saved, string? NewValue);
