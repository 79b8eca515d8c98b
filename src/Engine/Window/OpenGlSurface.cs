using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;

namespace Engine;

/// <summary>Draws on the GPU.</summary>
sealed unsafe class OpenGlSurface : IWindowSurface
{
    const uint Rgba8 = 0x8058, RendererName = 0x1F01;
    const int StencilBits = 8;

    /// <summary>Freed textures are kept for reuse, but after a resize nobody needs their sizes again.</summary>
    const int SpareTextureMilliseconds = 2000;

    /// <summary>How much is kept, as a multiple of the window: layers and blurs draw to such textures in every frame.</summary>
    const long SpareScreens = 4, LeastSpareBytes = 24 << 20;

    readonly SDL_Window* window;
    readonly SDL_GLContextState* context;
    readonly GRContext gpu;
    GRBackendRenderTarget? frame;
    SKSurface? surface;

    OpenGlSurface(SDL_Window* window, SDL_GLContextState* context, GRContext gpu)
    {
        this.window = window;
        this.context = context;
        this.gpu = gpu;
        TextureAtlas.Open(gpu);
    }

    public string Description { get; private init; } = "";

    /// <summary>Requests what the drawing library needs. Must be called before the window is created.</summary>
    public static void Prepare()
    {
        SDL3.SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
        SDL3.SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL3.SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL3.SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, StencilBits);
        SDL3.SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DOUBLEBUFFER, 1);
    }

    /// <param name="mayEmulate">Also accepts a GPU emulated by the CPU, which is slower than drawing in memory.</param>
    /// <returns>Null if there is none.</returns>
    public static OpenGlSurface? TryOpen(SDL_Window* window, bool mayEmulate)
    {
        var context = SDL3.SDL_GL_CreateContext(window);
        if (context is null) return null;
        SDL3.SDL_GL_MakeCurrent(window, context);
        string card = CardName();
        bool isEmulated = card.Contains("llvmpipe") || card.Contains("softpipe") || card.Contains("SwiftShader")
            || card.Contains("GDI Generic");
        var gpu = isEmulated && !mayEmulate ? null : OpenSkia();
        if (gpu is null)
        {
            SDL3.SDL_GL_DestroyContext(context);
            return null;
        }
        return new(window, context, gpu) { Description = $"OpenGL on {card}" };
    }

    static GRContext? OpenSkia()
    {
        // When asked for EGL functions, some drivers return ones that crash.
        using var functions = GRGlInterface.Create()
            ?? GRGlInterface.CreateOpenGl(name => name.StartsWith("egl", StringComparison.Ordinal) ? 0 : SDL3.SDL_GL_GetProcAddress(name));
        return functions is null ? null : GRContext.CreateGl(functions);
    }

    static string CardName()
    {
        var getString = (delegate* unmanaged<uint, nint>)SDL3.SDL_GL_GetProcAddress("glGetString");
        return getString is null ? "" : Marshal.PtrToStringUTF8(getString(RendererName)) ?? "";
    }

    public DrawTarget Resize(int width, int height)
    {
        surface?.Dispose();
        frame?.Dispose();
        gpu.SetResourceCacheLimit(Math.Max(LeastSpareBytes, SpareScreens * 4 * width * height));
        frame = new(width, height, 0, StencilBits, new GRGlFramebufferInfo(0, Rgba8));
        surface = SKSurface.Create(gpu, frame, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888)
            ?? throw new WindowException($"The graphics card can't draw a window of {width}x{height} pixels.");
        return new(surface.Canvas, IsOnGpu: true, surface);
    }

    public void FollowMonitor(int interval)
    {
        if (!SDL3.SDL_GL_SetSwapInterval(interval)) SDL3.SDL_GL_SetSwapInterval(1);
    }

    public void Show()
    {
        gpu.Flush();
        SDL3.SDL_GL_SwapWindow(window);
        gpu.PurgeUnusedResources(SpareTextureMilliseconds);
    }

    public void Dispose()
    {
        surface?.Dispose();
        frame?.Dispose();
        TextureAtlas.Close();
        gpu.Dispose();
        SDL3.SDL_GL_DestroyContext(context);
    }
}
