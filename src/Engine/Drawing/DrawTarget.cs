using SkiaSharp;

namespace Engine;

/// <summary>What a frame is drawn to: the window's canvas, on the graphics card or on the processor.</summary>
sealed record DrawTarget(SKCanvas Canvas, bool IsOnGpu, SKSurface? Surface = null);
