using System.Diagnostics;
using System.Runtime.CompilerServices;
using Larkspur.GameFramework;
using SkiaSharp;
using Veyra.Framework;
using Veyra.Match3;

namespace Bench;

/// <summary>
/// The game's engine and content without a window, rendered as in the window: with OpenGL at full size, or on the CPU with a quarter of the
/// pixels.
/// </summary>
sealed class Stage : IDisposable
{
    public const float FrameSeconds = 1 / 60f;

    readonly OpenGlSurface? card;
    readonly SKBitmap? pixels;
    readonly SKSurface? surface;

    /// <param name="arguments">"gl" among them selects OpenGL.</param>
    /// <param name="isFullSize">Renders at full size on the CPU too.</param>
    public Stage(string[] arguments, bool isFullSize = false)
    {
        bool isGl = arguments.Contains("gl");
        var (width, height) = isGl || isFullSize ? (1920, 1080) : (960, 540);
        OpenContent();
        GameLoop.Restart();
        Screen.Resize(width, height);
        if (isGl)
        {
            card = OffscreenGl.Open(width, height);
            Display.Target = card.Resize(width, height);
        }
        else
        {
            pixels = new(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
            surface = SKSurface.Create(pixels.Info, pixels.GetPixels(), pixels.RowBytes);
            Display.Target = new(surface.Canvas, IsOnGpu: false, surface, pixels.PeekPixels());
        }
        Console.WriteLine($"{width} x {height}, {(isGl ? "OpenGL, until the last call is submitted" : "processor")}");
    }

    /// <summary>
    /// The wall-clock time of the last frame in milliseconds, waits included. It stops before the graphics driver gets the frame: an
    /// emulated one takes up to a third of a second for each new shader.
    /// </summary>
    public double LastFrameByTheClock { get; private set; }

    /// <summary>The same without the waits: this thread's CPU time.</summary>
    public double LastFrameOfWork { get; private set; }

    public static string Repository { get; } = FolderAboveSource();

    public static string Content => Path.Combine(Repository, "content");

    /// <summary>Enough for anything that needs no scene.</summary>
    public static void OpenContent()
    {
        TypeCatalogue.Load(typeof(Service).Assembly, typeof(BoardUI).Assembly);
        ContentCatalogue.Open(Content);
    }

    /// <summary>Starts the game as the program does, and runs it until the loading screen has gone.</summary>
    public void StartGame()
    {
        ContentCatalogue.InstantiateAsync("scenes/boot").Forget();
        ProgramLoad.Run(ProgramLoadStage.AfterFirstScene);
        StepUntil(() => GameFrameworkBootstrapper.FrameworkInitialised && !GameFSM.FSM.IsInState("Loading"));
        WarmUp.ForPlay(FirstUses.All);
    }

    /// <summary>Runs one frame.</summary>
    /// <returns>This thread's CPU time in milliseconds.</returns>
    public double Step()
    {
        var (start, startByTheClock) = (ThreadTime.Now, Stopwatch.GetTimestamp());
        GameLoop.Step(FrameSeconds);
        LastFrameByTheClock = Stopwatch.GetElapsedTime(startByTheClock).TotalMilliseconds;
        LastFrameOfWork = (ThreadTime.Now - start) / 1e6;
        TextureAtlas.Gpu?.Flush(true, false);
        double taken = (ThreadTime.Now - start) / 1e6;
        card?.Show();
        return taken;
    }

    public void Step(int frames)
    {
        for (int frame = 0; frame < frames; frame++) Step();
    }

    /// <exception cref="TimeoutException">The condition didn't hold within a minute.</exception>
    public void StepUntil(Func<bool> condition)
    {
        double end = Clock.RealTimeSinceStart + 60;
        while (!condition())
        {
            if (Clock.RealTimeSinceStart > end) throw new TimeoutException("What the measurement waits for didn't happen in a minute.");
            Step();
        }
    }

    /// <summary>Prints what this many frames cost, and their median allocation.</summary>
    public void Report(string what, int frames = 600, Action? beforeEach = null)
    {
        var (times, allocated) = (new double[frames], new long[frames]);
        for (int frame = 0; frame < frames; frame++)
        {
            beforeEach?.Invoke();
            long before = GC.GetAllocatedBytesForCurrentThread();
            times[frame] = Step();
            allocated[frame] = GC.GetAllocatedBytesForCurrentThread() - before;
        }
        Array.Sort(times);
        Array.Sort(allocated);
        Console.WriteLine($"{what,-28} median {times[frames / 2],5:F2} ms, one in a hundred above {times[frames * 99 / 100],5:F2} ms, "
            + $"slowest {times[^1],6:F2} ms; {allocated[frames / 2]} bytes a frame");
    }

    public void Dispose()
    {
        Display.Target = null;
        surface?.Dispose();
        pixels?.Dispose();
        card?.Dispose();
    }

    static string FolderAboveSource([CallerFilePath] string file = "") => Path.GetFullPath(Path.Combine(file, "../.."));
}
