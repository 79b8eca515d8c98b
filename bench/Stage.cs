using System.Runtime.CompilerServices;
using Larkspur.GameFramework;
using SkiaSharp;
using Veyra.Match3;

namespace Bench;

/// <summary>
/// The game's engine and content without a window, drawn as the window draws: through OpenGL in full size, or on the processor at a
/// quarter of the pixels.
/// </summary>
sealed class Stage : IDisposable
{
    public const float FrameSeconds = 1 / 60f;

    readonly GRContext? gpu;
    readonly SKBitmap pixels;
    readonly SKSurface surface;

    /// <param name="arguments">"gl" among them draws through OpenGL.</param>
    public Stage(string[] arguments)
    {
        bool isGl = arguments.Contains("gl");
        var (width, height) = isGl ? (1920, 1080) : (960, 540);
        OpenContent();
        GameLoop.Restart();
        Screen.Resize(width, height);
        gpu = isGl ? OffscreenGl.Open() : null;
        if (gpu != null) TextureAtlas.Open(gpu);
        var info = new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul);
        pixels = new SKBitmap(info);
        surface = gpu == null ? SKSurface.Create(info, pixels.GetPixels(), pixels.RowBytes) : SKSurface.Create(gpu, true, info);
        Display.Target = new(surface.Canvas, isGl, surface, isGl ? null : pixels.PeekPixels());
        Console.WriteLine($"{width} x {height}, {(isGl ? "OpenGL, until the last call is submitted" : "processor")}");
    }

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
    }

    /// <summary>Runs one frame.</summary>
    /// <returns>The milliseconds that it took of this thread.</returns>
    public double Step()
    {
        long start = ThreadTime.Now;
        GameLoop.Step(FrameSeconds);
        gpu?.Flush(true, false);
        double taken = (ThreadTime.Now - start) / 1e6;
        gpu?.Submit(true);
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
        surface.Dispose();
        pixels.Dispose();
        gpu?.Dispose();
    }

    static string FolderAboveSource([CallerFilePath] string file = "") => Path.GetFullPath(Path.Combine(file, "../.."));
}
