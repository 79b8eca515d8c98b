using SDL;
using SkiaSharp;

namespace Bench;

/// <summary>An OpenGL context on a hidden window.</summary>
static unsafe class OffscreenGl
{
    public static GRContext Open()
    {
        if (!SDL3.SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO)) throw new InvalidOperationException(SDL3.SDL_GetError());
        Engine.OpenGlSurface.Prepare();
        var window = SDL3.SDL_CreateWindow("bench", 64, 64, SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_HIDDEN);
        SDL3.SDL_GL_MakeCurrent(window, SDL3.SDL_GL_CreateContext(window));
        return GRContext.CreateGl(GRGlInterface.Create()) ?? throw new InvalidOperationException("There is no OpenGL here.");
    }
}
