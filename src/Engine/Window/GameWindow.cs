using System.Globalization;
using SDL;
using SkiaSharp;

namespace Engine;

/// <summary>
/// The game's window. It runs the frames, shows them, and reports the player's input. F11 or Alt+Enter toggles full screen.
/// </summary>
public sealed unsafe partial class GameWindow : IDisposable
{
    const int FirstWidth = 1280, FirstHeight = 720, LeastWidth = 480, LeastHeight = 320;

    readonly SDL_Window* window;
    readonly IWindowSurface surface;
    WindowPlace place;

    /// <summary>Desktops forget that a window was maximised once it is full screen.</summary>
    bool returnsToMaximised;

    /// <exception cref="WindowException">There is no desktop to open a window on.</exception>
    public GameWindow(string title, WindowDrawing drawing = WindowDrawing.Best)
    {
        SDL3.SDL_SetAppMetadata(title, null, null);
        SDL3.SDL_SetHint(SDL3.SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");       // an unattended computer locks itself
        SDL3.SDL_SetHint(SDL3.SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");     // the game may ask first
        if (!SDL3.SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO))
            throw new WindowException($"There is no desktop to open a window on: {SDL3.SDL_GetError()}");
        var remembered = WindowPlace.Load();
        place = FitIntoMonitor(remembered ?? FirstPlace());
        (nint made, surface) = OpenAny(title, drawing);
        window = (SDL_Window*)made;
        SDL3.SDL_SetWindowMinimumSize(window, LeastWidth, LeastHeight);
        if (remembered != null) SDL3.SDL_SetWindowPosition(window, place.X, place.Y);
        if (place.IsMaximised) SDL3.SDL_MaximizeWindow(window);
        if (place.IsFullScreen) SDL3.SDL_SetWindowFullscreen(window, true);
        returnsToMaximised = place is { IsFullScreen: true, IsMaximised: true };
        Resize();
        ChoosePace();
        EngineLog.Info($"The window is drawn by {surface.Description}.");
    }

    /// <summary>Sets the window's icon, for the title bar and the taskbar if the desktop has them.</summary>
    public void SetIcon(Sprite icon)
    {
        const int side = 128;
        using var image = icon.Picture.Render(side, side);
        using var pixels = new SKBitmap(new SKImageInfo(side, side, SKColorType.Bgra8888, SKAlphaType.Unpremul));
        if (!image.ReadPixels(pixels.Info, pixels.GetPixels())) return;
        var surface = SDL3.SDL_CreateSurfaceFrom(side, side, SDL_PixelFormat.SDL_PIXELFORMAT_ARGB8888, pixels.GetPixels(), pixels.RowBytes);
        SDL3.SDL_SetWindowIcon(window, surface);
        SDL3.SDL_DestroySurface(surface);
    }

    /// <summary>Brings up the window for a player who tried to close it from elsewhere, such as the taskbar.</summary>
    void BringForward()
    {
        if ((SDL3.SDL_GetWindowFlags(window) & SDL_WindowFlags.SDL_WINDOW_MINIMIZED) != 0) SDL3.SDL_RestoreWindow(window);
        SDL3.SDL_RaiseWindow(window);
    }

    public bool IsFullScreen => (SDL3.SDL_GetWindowFlags(window) & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) != 0;

    public void SetFullScreen(bool isFull)
    {
        if (isFull && !IsFullScreen) returnsToMaximised = IsMaximised;
        SDL3.SDL_SetWindowFullscreen(window, isFull);
    }

    bool IsMaximised => (SDL3.SDL_GetWindowFlags(window) & SDL_WindowFlags.SDL_WINDOW_MAXIMIZED) != 0;

    void ReturnFromFullScreen()
    {
        if (returnsToMaximised) SDL3.SDL_MaximizeWindow(window);
        returnsToMaximised = false;
    }

    (nint, IWindowSurface) OpenWith(string title, SDL_WindowFlags flags, Func<nint, IWindowSurface?> draw)
    {
        flags |= SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY | SDL_WindowFlags.SDL_WINDOW_HIDDEN;
        var made = SDL3.SDL_CreateWindow(title, place.Width, place.Height, flags);
        if (made is null) return default;
        if (draw((nint)made) is { } surface) return ((nint)made, surface);
        SDL3.SDL_DestroyWindow(made);
        return default;
    }

    (nint, IWindowSurface) OpenAny(string title, WindowDrawing drawing)
    {
        if (drawing != WindowDrawing.Software)
        {
            OpenGlSurface.Prepare();
            var opened = OpenWith(title, SDL_WindowFlags.SDL_WINDOW_OPENGL,
                made => OpenGlSurface.TryOpen((SDL_Window*)made, mayEmulate: drawing == WindowDrawing.OpenGl));
            if (opened != default) return opened;
            if (drawing == WindowDrawing.OpenGl)
                EngineLog.Warning($"OpenGL can't be used here, so the game draws without the graphics card: {SDL3.SDL_GetError()}");
        }
        var simple = OpenWith(title, 0, made => new MemorySurface((SDL_Window*)made));
        return simple != default ? simple : throw new WindowException($"The window can't be opened: {SDL3.SDL_GetError()}");
    }

    /// <summary>Scaled as the player has set it for the main monitor.</summary>
    static WindowPlace FirstPlace()
    {
        float scale = Math.Max(1, SDL3.SDL_GetDisplayContentScale(SDL3.SDL_GetPrimaryDisplay()));
        return new(0, 0, (int)(FirstWidth * scale), (int)(FirstHeight * scale), false, false);
    }

    /// <summary>
    /// The same place, adjusted to fit the nearest monitor. The last one may have been larger, or is gone.
    /// </summary>
    WindowPlace FitIntoMonitor(WindowPlace wanted)
    {
        var bounds = new SDL_Rect { x = wanted.X, y = wanted.Y, w = wanted.Width, h = wanted.Height };
        SDL_Rect free;
        SDL3.SDL_GetDisplayUsableBounds(SDL3.SDL_GetDisplayForRect(&bounds), &free);
        if (free.w <= 0) SDL3.SDL_GetDisplayUsableBounds(SDL3.SDL_GetPrimaryDisplay(), &free);      // that monitor is switched off
        if (free.w < LeastWidth || free.h < LeastHeight) return wanted;     // no monitor is on, and the window would stay that small
        int top = 0, left = 0, bottom = 0, right = 0;
        if (window != null) SDL3.SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
        return wanted.Within(free.x + left, free.y + top, free.w - left - right, free.h - top - bottom);
    }

    /// <summary>Brings the whole window back into view if its monitor has become smaller, or another has replaced it.</summary>
    void StayOnMonitor()
    {
        SDL3.SDL_SyncWindow(window);
        Remember();
        if (place.IsFullScreen || place.IsMaximised || FitIntoMonitor(place) is var fitted && fitted == place) return;
        SDL3.SDL_SetWindowSize(window, fitted.Width, fitted.Height);
        SDL3.SDL_SetWindowPosition(window, fitted.X + 1, fitted.Y + 1);     // a move by exactly the title bar's size may be ignored
        SDL3.SDL_SetWindowPosition(window, fitted.X, fitted.Y);
    }

    void Resize()
    {
        int width, height;
        SDL3.SDL_GetWindowSizeInPixels(window, &width, &height);
        if (width <= 0 || height <= 0) return;
        Screen.Density = SDL3.SDL_GetWindowPixelDensity(window);
        Display.Target = target = surface.Resize(width, height);
        Screen.Resize(width, height);
    }

    /// <summary>Saves the window's normal position and size, and whether it is maximised or full screen.</summary>
    void Remember()
    {
        var flags = SDL3.SDL_GetWindowFlags(window);
        if ((flags & SDL_WindowFlags.SDL_WINDOW_MINIMIZED) != 0) return;
        bool isFull = (flags & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) != 0, isMaximised = isFull ? returnsToMaximised : IsMaximised;
        int x = place.X, y = place.Y, width = place.Width, height = place.Height;
        if (!isFull && !isMaximised)
        {
            SDL3.SDL_GetWindowPosition(window, &x, &y);
            SDL3.SDL_GetWindowSize(window, &width, &height);
        }
        place = new(x, y, width, height, isMaximised, isFull);
        place.Save();
    }

    public void Dispose()
    {
        Display.Target = null;
        surface.Dispose();
        SDL3.SDL_DestroyWindow(window);
        SDL3.SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }
}

/// <summary>What draws a window's frames.</summary>
public enum WindowDrawing
{
    /// <summary>The GPU, or the CPU if there is none.</summary>
    Best,
    OpenGl,
    Software,
}

/// <summary>There is no desktop, or it can't show the game's window. The message says why.</summary>
public sealed class WindowException(string message) : Exception(message);

/// <summary>Where the player left the window: its position and size on the desktop when neither maximised nor full screen.</summary>
readonly record struct WindowPlace(int X, int Y, int Width, int Height, bool IsMaximised, bool IsFullScreen)
{
    const string Key = "Window.Place";

    /// <summary>Moved, and shrunk if need be, so that it is entirely within an area.</summary>
    public WindowPlace Within(int x, int y, int width, int height)
    {
        int fittingWidth = Math.Min(Width, width), fittingHeight = Math.Min(Height, height);
        return this with
        {
            X = Math.Clamp(X, x, x + width - fittingWidth), Y = Math.Clamp(Y, y, y + height - fittingHeight),
            Width = fittingWidth, Height = fittingHeight,
        };
    }

    public static WindowPlace? Load()
    {
        var parts = Preferences.GetText(Key).Split(' ');
        var numbers = new int[6];
        if (parts.Length != numbers.Length) return null;
        for (int i = 0; i < numbers.Length; i++)
            if (!int.TryParse(parts[i], NumberStyles.Integer, CultureInfo.InvariantCulture, out numbers[i])) return null;
        return numbers[2] > 0 && numbers[3] > 0
            ? new(numbers[0], numbers[1], numbers[2], numbers[3], numbers[4] != 0, numbers[5] != 0)
            : null;
    }

    public void Save() =>
        Preferences.SetText(Key,
            string.Create(CultureInfo.InvariantCulture, $"{X} {Y} {Width} {Height} {(IsMaximised ? 1 : 0)} {(IsFullScreen ? 1 : 0)}"));
}
