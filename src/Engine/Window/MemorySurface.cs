using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;

namespace Engine;

/// <summary>Draws in memory and shows the result, if there is no GPU.</summary>
sealed unsafe class MemorySurface : IWindowSurface
{
    readonly SDL_Renderer* renderer;
    SDL_Texture* texture;
    SKSurface? surface;
    void* pixels;
    int rowBytes;

    /// <exception cref="WindowException">Not even that is possible.</exception>
    public MemorySurface(SDL_Window* window)
    {
        // By default, SDL shows the picture through OpenGL. If that is emulated, it takes more CPU time than the game.
        SDL3.SDL_SetHint(SDL3.SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
        renderer = SDL3.SDL_CreateRenderer(window, "software");
        if (renderer is null) renderer = SDL3.SDL_CreateRenderer(window, (string?)null);
        if (renderer is null) throw new WindowException($"Nothing can be shown in the window: {SDL3.SDL_GetError()}");
    }

    public string Description => "the processor";

    public DrawTarget Resize(int width, int height)
    {
        Free();
        var info = new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Opaque);
        rowBytes = info.RowBytes;
        pixels = NativeMemory.AlignedAlloc((nuint)rowBytes * (nuint)height, 64);
        surface = SKSurface.Create(info, (nint)pixels, rowBytes);
        // Both names mean the same byte order: one as in memory, the other as in a number.
        var format = info.ColorType == SKColorType.Bgra8888
            ? SDL_PixelFormat.SDL_PIXELFORMAT_ARGB8888
            : SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888;
        texture = SDL3.SDL_CreateTexture(renderer, format, SDL_TextureAccess.SDL_TEXTUREACCESS_STREAMING, width, height);
        if (texture is null) throw new WindowException($"A window of {width}x{height} pixels can't be shown: {SDL3.SDL_GetError()}");
        SDL3.SDL_SetTextureBlendMode(texture, SDL_BlendMode.SDL_BLENDMODE_NONE);      // copied, not blended with the last frame
        return new(surface!.Canvas, IsOnGpu: false, surface, new SKPixmap(info, (nint)pixels, rowBytes));
    }

    public void FollowMonitor(int interval)
    {
        if (!SDL3.SDL_SetRenderVSync(renderer, interval)) SDL3.SDL_SetRenderVSync(renderer, 1);
    }

    public void Show()
    {
        SDL3.SDL_UpdateTexture(texture, null, (nint)pixels, rowBytes);
        SDL3.SDL_RenderTexture(renderer, texture, null, null);
        SDL3.SDL_RenderPresent(renderer);
    }

    void Free()
    {
        surface?.Dispose();
        if (texture is not null) SDL3.SDL_DestroyTexture(texture);
        if (pixels is not null) NativeMemory.AlignedFree(pixels);
        surface = null;
        texture = null;
        pixels = null;
    }

    public void Dispose()
    {
        Free();
        SDL3.SDL_DestroyRenderer(renderer);
    }
}

/// <summary>What a window's frames are drawn to: on the GPU, or in memory.</summary>
interface IWindowSurface : IDisposable
{
    string Description { get; }

    /// <summary>Allocates a frame of a new size in pixels.</summary>
    DrawTarget Resize(int width, int height);

    /// <summary>Makes <see cref="Show"/> wait for every refresh of the monitor, or for every second, third …</summary>
    void FollowMonitor(int interval);

    /// <summary>Shows the finished frame. May wait for the monitor.</summary>
    void Show();
}
