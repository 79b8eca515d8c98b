using SDL;

namespace Engine;

public sealed unsafe partial class GameWindow
{
    const double FrameSeconds = 1 / 60d;

    /// <summary>After a pause of the whole program the game goes on where it was, rather than leap.</summary>
    const double LongestStep = 0.1;

    /// <summary>Runs the game until it asks to end or the player closes the window.</summary>
    public void Run()
    {
        double before = Clock.RealTimeSinceStart - FrameSeconds;
        while (!GameLoop.IsQuitting)
        {
            HandleEvents();
            AskForText();
            double now = Clock.RealTimeSinceStart;
            GameLoop.Step((float)Math.Min(now - before, LongestStep));
            before = now;
            bool isHidden = (SDL3.SDL_GetWindowFlags(window) & (SDL_WindowFlags.SDL_WINDOW_MINIMIZED | SDL_WindowFlags.SDL_WINDOW_OCCLUDED)) != 0;
            if (!isHidden) surface.Show();
            Rest(now, isHidden);
        }
        Remember();
    }

    /// <summary>
    /// Usually the monitor paces the frames. Where it doesn't, since the window is hidden or the driver waits for nothing, the
    /// loop rests for what is left of a sixtieth of a second.
    /// </summary>
    static void Rest(double began, bool isHidden)
    {
        double left = began + FrameSeconds - Clock.RealTimeSinceStart;
        if (left > (isHidden ? 0 : FrameSeconds / 3)) SDL3.SDL_DelayPrecise((ulong)(left * 1e9));
    }

    /// <summary>Shows a frame with every picture of a usual monitor, and with every second or third of a fast one.</summary>
    void ChoosePace()
    {
        var mode = SDL3.SDL_GetCurrentDisplayMode(SDL3.SDL_GetDisplayForWindow(window));
        float rate = mode is null ? 60 : mode->refresh_rate;
        int interval = Math.Max(1, (int)MathF.Round(rate / 60));
        if (surface is OpenGlSurface && !SDL3.SDL_GL_SetSwapInterval(interval)) SDL3.SDL_GL_SetSwapInterval(1);
    }
}
