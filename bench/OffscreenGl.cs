using SDL;

namespace Bench;

/// <summary>The OpenGL surface that the game's window draws to, on a hidden window.</summary>
static unsafe class OffscreenGl
{
    public static OpenGlSurface Open(int width, int height)
    {
        if (!SDL3.SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO)) throw new InvalidOperationException(SDL3.SDL_GetError());
        OpenGlSurface.Prepare();
        var window = SDL3.SDL_CreateWindow("bench", width, height, SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_HIDDEN);
        var surface = OpenGlSurface.TryOpen(window, mayEmulate: true) ?? throw new InvalidOperationException("There is no OpenGL here.");
        surface.FollowMonitor(0);
        return surface;
    }
}
