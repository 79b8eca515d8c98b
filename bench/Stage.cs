using System.Diagnostics;
using System.Runtime.CompilerServices;
using Larkspur.GameFramework;
using SkiaSharp;
using Veyra.Framework;
using Veyra.Match3;

namespace Bench;

/// <summary>
/// The game's engine and content without a window, drawn as the window draws: through OpenGL in full size, or on the processor at a
/// quarter of the pixels.
/// </summary>
sealed class Stage : IDisposable
{
    public const float FrameSeconds = 1 / 60f;

    readonly OpenGlSurface? card;
    readonly SKBitmap? pixels;
    readonly SKSurface? surface;

    /// <param name="arguments">"gl" among them draws through OpenGL.</param>
    /// <param name="isFullSize">Lets the processor draw all pixels too.</param>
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
    /// Milliseconds of the last frame by the clock, and so with what it waited for. They end before the driver of the graphics card gets
    /// the frame: one that is emulated takes up to a third of a second for each program that it hasn't met yet.
    /// </summary>
    public double LastFrameByTheClock { get; private set; }

    /// <summary>The same without the waiting: what this thread has worked until then.</summary>
    public double LastFrameOfWork { get; private set; }

    public static string Repository { get; } = FolderAboveSource();

    public static string Content => Path.Combine(Repository, "content");

    /// <summary>Enough for whatever needs no scene.</summary>
    public static void OpenContent()
    {
        TypeCatalogue.Load(typeof(Service).Assembly, typeof(BoardUI).Assembly);
        ContentCatalogue.Open(Content);
    }

    /// <summary>Starts the game as the program does, and runs it until it has left its loading screen.</summary>
    public void StartGame()
    {
        ContentCatalogue.InstantiateAsync("scenes/boot").Forget();
        ProgramLoad.Run(ProgramLoadStage.AfterFirstScene);
        StepUntil(() => GameFrameworkBootstrapper.FrameworkInitialised && !GameFSM.FSM.IsInState("Loading"));
        WarmUp.ForPlay(FirstUses.All);
    }

    /// <summary>Runs one frame.</summary>
    /// <returns>The milliseconds that it took of this thread.</returns>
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

    /// <exception cref="TimeoutException">It didn't happen within a minute.</exception>
    public void StepUntil(Func<bool> condition)
    {
        double end = Clock.RealTimeSinceStart + 60;
        while (!condition())
        {
            if (Clock.RealTimeSinceStart > end) throw new TimeoutException("What the measurement waits for didn't happen in a minute.");
            Step();
        }
    }

    /// <summary>Prints what so many frames cost, and what half of them allocate at most.</summary>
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
