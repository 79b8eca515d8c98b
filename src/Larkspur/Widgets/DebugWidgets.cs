using System.Globalization;
using Engine;

namespace Larkspur.Widgets;

/// <summary>Marks where a tester may skip ahead. It does nothing in the game.</summary>
public sealed class DebugFastForward : Component;

/// <summary>Marks a place for whoever designs a layout. It does nothing in the game.</summary>
public sealed class DrawHelper : Component;

/// <summary>Marks where the number of frames a second is shown to testers. It does nothing in the game.</summary>
public sealed class Framerate : Component;

/// <summary>Counts runs of a test at few frames a second. It does nothing in the game.</summary>
public sealed class LowFPSTest : Component
{
    public int iterationCount = 300;
}

public static class RuntimeEditorTools
{
    /// <summary>An editor's way to ask: it gets a description and the present value.</summary>
    public static Func<string, string, Task<TextInputResponse>>? TextInputWindow { get; set; }

    [ProgramLoad]
    static void Init() => TextInputWindow = null;

    /// <summary>Asks for a text where an editor can; the game has none, so there nothing is ever saved.</summary>
    public static Task<TextInputResponse> ShowTextInputWindow(string description, string currentValue) =>
        TextInputWindow?.Invoke(description, currentValue) ?? Task.FromResult(new TextInputResponse(false, null));
}

/// <inheritdoc cref="ScreenshotKeys"/>
public sealed class Screenshot : ScreenshotKeys;

/// <summary>Saves pictures of the screen when a tester presses a key. It switches itself off, so that the game never does.</summary>
public abstract class ScreenshotKeys : Component
{
    /// <summary>One picture for each of these that is held; a picture without any when the list is empty.</summary>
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
