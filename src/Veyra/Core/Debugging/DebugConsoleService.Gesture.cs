namespace Veyra.Core;

// Taps on the left and the right half of the screen in the right order, the last one held.
public sealed partial class DebugConsoleService
{
    const float LongestPause = 0.5f, HoldSeconds = 3;

    /// <summary>The sequence: true for the left half. Without one the log can't be brought up.</summary>
    [Authored] bool[] shareDebugLogInputPattern = [];

    int debugInputPatternIndex;
    double lastTouchTime;

    protected override void Update()
    {
        if (shareDebugLogInputPattern.Length == 0 || VeyraServerSettings.SettingsLoaded && !VeyraServerSettings.Settings.DebugToolsEnabled) return;
        double pause = Clock.UnscaledTime - lastTouchTime;
        if (debugInputPatternIndex < shareDebugLogInputPattern.Length)
        {
            if (Input.WasPointerPressed())
            {
                lastTouchTime = Clock.UnscaledTime;
                bool isLeft = Input.PointerPosition.X / Screen.Width < 0.5f;
                debugInputPatternIndex = isLeft == shareDebugLogInputPattern[debugInputPatternIndex] ? debugInputPatternIndex + 1 : 0;
            }
            else if (pause > LongestPause) debugInputPatternIndex = 0;
        }
        else if (!Input.IsPointerHeld()) debugInputPatternIndex = 0;
        else if (pause > HoldSeconds)
        {
            debugInputPatternIndex = 0;
            ShareLogs();
        }
    }
}
