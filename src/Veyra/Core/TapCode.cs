namespace Veyra.Core;

/// <summary>
/// A secret sequence of taps on the left and right halves of the screen, with the last one held, which brings up a tool for
/// testers. It works only if the settings allow debug tools, or haven't been loaded yet.
/// </summary>
sealed class TapCode
{
    const float LongestPause = 0.5f, HoldSeconds = 3;

    int matched;
    double lastTouchTime;

    public static bool AreToolsAllowed => !VeyraServerSettings.SettingsLoaded || VeyraServerSettings.Settings.DebugToolsEnabled;

    public static bool IsPointerOnLeftHalf => Input.PointerPosition.X / Screen.Width < 0.5f;

    /// <summary>Call this every frame.</summary>
    /// <param name="pattern">True for the left half. An empty one is never entered.</param>
    /// <param name="endsAnywhere">Whether one more tap follows, on either half, which is then the one to hold.</param>
    public bool WasEntered(bool[] pattern, bool endsAnywhere = false)
    {
        if (pattern.Length == 0 || !AreToolsAllowed) return false;
        double pause = Clock.UnscaledTime - lastTouchTime;
        if (matched < pattern.Length + (endsAnywhere ? 1 : 0))
        {
            if (Input.WasPointerPressed())
            {
                lastTouchTime = Clock.UnscaledTime;
                matched = matched == pattern.Length || IsPointerOnLeftHalf == pattern[matched] ? matched + 1 : 0;
            }
            else if (pause > LongestPause) matched = 0;
            return false;
        }
        bool isEntered = Input.IsPointerHeld() && pause > HoldSeconds;
        if (isEntered || !Input.IsPointerHeld()) matched = 0;
        return isEntered;
    }
}
