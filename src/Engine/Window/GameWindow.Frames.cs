using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;

namespace Engine;

public sealed unsafe partial class GameWindow
{
    const double FrameSeconds = 1 / 60d;

    /// <summary>After the whole program was paused, the game continues where it was, rather than jump ahead.</summary>
    const double LongestStep = 0.1;

    /// <summary>Such a window draws nothing, and its game runs in steps of the maximum length.</summary>
    const SDL_WindowFlags Unseen =
        SDL_WindowFlags.SDL_WINDOW_MINIMIZED | SDL_WindowFlags.SDL_WINDOW_OCCLUDED | SDL_WindowFlags.SDL_WINDOW_HIDDEN;

    static GameWindow? running;
    DrawTarget? target;
    double steppedAt;
    bool isStepping, isShown;

    /// <summary>If the pointer moves over the window, the player can see it, even if the desktop wrongly reports it as hidden.</summary>
    bool isPointedAt;

    /// <summary>Runs the game until it asks to end, the player closes the window, or the system ends the program.</summary>
    public void Run()
    {
        using var ended = PosixSignalRegistration.Create(PosixSignal.SIGTERM, EndInOrder);
        using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, EndInOrder);
        running = this;
        SDL3.SDL_AddEventWatch(&DrawWhileResizing, 0);
        steppedAt = Clock.RealTimeSinceStart - FrameSeconds;
        while (!GameLoop.IsQuitting)
        {
            HandleEvents();
            AskForText();
            if (Step()) Rest(began: steppedAt);
            else SDL3.SDL_WaitEventTimeout(null, (int)(LongestStep * 1000));
        }
        SDL3.SDL_RemoveEventWatch(&DrawWhileResizing, 0);
        running = null;
        Remember();
    }

    static void EndInOrder(PosixSignalContext signal)
    {
        signal.Cancel = true;
        MainThread.Post(GameLoop.Quit);
    }

    /// <returns>Whether the frame could be seen.</returns>
    bool Step()
    {
        isStepping = true;
        double now = Clock.RealTimeSinceStart;
        bool isHidden = isShown && !isPointedAt && (SDL3.SDL_GetWindowFlags(window) & Unseen) != 0;
        Display.Target = isHidden ? null : target;
        GameLoop.Step((float)Math.Min(now - steppedAt, LongestStep));
        steppedAt = now;
        if (!isHidden) surface.Show();
        if (!isShown) Appear();
        isStepping = false;
        return !isHidden;
    }

    /// <summary>Shows the window with its first frame, not black. Some desktops report the size of the title bar only now.</summary>
    void Appear()
    {
        isShown = SDL3.SDL_ShowWindow(window);
        StayOnMonitor();
    }

    /// <summary>
    /// While the player drags a border, Windows and macOS don't return from the call that asks for events. Only this is called, so the
    /// game is run from here.
    /// </summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static SDLBool DrawWhileResizing(nint _, SDL_Event* happened)
    {
        const int IsResizing = 1;
        if (happened->Type != SDL_EventType.SDL_EVENT_WINDOW_EXPOSED || happened->window.data1 != IsResizing
            || running is not { isStepping: false } window)
            return true;
        try
        {
            window.Resize();
            window.Step();
        }
        catch (Exception error) { EngineLog.Exception(error); }     // no exception may escape into the system
        return true;
    }

    /// <summary>
    /// Usually the monitor paces the frames. If the driver doesn't wait for it, the loop sleeps for the rest of a sixtieth of a second.
    /// </summary>
    static void Rest(double began)
    {
        double left = began + FrameSeconds - Clock.RealTimeSinceStart;
        if (left > FrameSeconds / 2) SDL3.SDL_DelayPrecise((ulong)(left * 1e9));
    }

    /// <summary>
    /// Shows at least 60 frames a second: at every refresh of an ordinary monitor, at every second or third of a fast one.
    /// </summary>
    void ChoosePace()
    {
        var mode = SDL3.SDL_GetCurrentDisplayMode(SDL3.SDL_GetDisplayForWindow(window));
        float rate = mode is null ? 60 : mode->refresh_rate;
        surface.FollowMonitor(Math.Max(1, (int)((rate + 1) / 60)));
    }
}
