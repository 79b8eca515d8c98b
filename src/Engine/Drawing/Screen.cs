namespace Engine;

/// <summary>
/// The part of the window that the game draws to, in pixels. Between 4:3 and 21:9 it is the whole window; beyond that, the backdrop
/// fills the rest, and the game doesn't notice.
/// </summary>
public static class Screen
{
    /// <summary>Monitors sold as 21:9 have an aspect ratio of up to 2.4.</summary>
    const float Narrowest = 4f / 3, Widest = 2.4f;

    static int windowWidth, windowHeight;

    static Screen() => Resize(1280, 720);

    public static int Width { get; private set; }

    public static int Height { get; private set; }

    public static float Aspect => (float)Width / Height;

    /// <summary>Distance from the window's lower left corner to the screen's.</summary>
    public static int OffsetX { get; private set; }

    public static int OffsetY { get; private set; }

    /// <summary>Screen pixels per point, the desktop's unit for windows: 2 on many high-resolution displays.</summary>
    public static float Density { get; internal set; } = 1;

    /// <summary>The unobstructed part of the screen, in pixels from its lower left corner. Desktops have no notches.</summary>
    public static Rectangle SafeArea => new(0, 0, Width, Height);

    /// <summary>Fired after the size has changed, before anything is laid out or drawn.</summary>
    public static event Action? Resized;

    /// <summary>Fits the screen into a window of this many pixels. Tests and tools call it where there is no window.</summary>
    public static void Resize(int width, int height)
    {
        width = Math.Max(width, 1);
        height = Math.Max(height, 1);
        (windowWidth, windowHeight) = (width, height);
        int fitWidth = Math.Clamp(width, 1, Math.Max(1, (int)MathF.Round(height * Widest)));
        int fitHeight = Math.Clamp(height, 1, Math.Max(1, (int)MathF.Round(width / Narrowest)));
        OffsetX = (width - fitWidth) / 2;
        OffsetY = (height - fitHeight) / 2;
        if (fitWidth == Width && fitHeight == Height) return;
        (Width, Height) = (fitWidth, fitHeight);
        Resized?.Invoke();
    }

    /// <summary>The distance from the window's top edge to the screen's, for drawing with y pointing down.</summary>
    internal static int OffsetFromTop => windowHeight - Height - OffsetY;

    internal static System.Numerics.Vector2 WindowSize => new(windowWidth, windowHeight);

    /// <summary>False while the backdrop shows beside the screen.</summary>
    internal static bool FillsWindow => Width == windowWidth && Height == windowHeight;
}
