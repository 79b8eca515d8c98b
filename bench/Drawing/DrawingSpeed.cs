using System.Diagnostics;
using SkiaSharp;

namespace Bench;

static class DrawingSpeed
{
    [Measurement("drawing", "a frame of a busy board, compared with the fastest direct draw calls", "[gl] [FOLDER FOR BOTH PICTURES]")]
    static void Run(string[] arguments)
    {
        bool isGl = arguments.Contains("gl");
        string? folder = arguments.LastOrDefault(a => a != "gl");
        TypeCatalogue.Load();
        GameLoop.Restart();
        Screen.Resize(BoardLayout.Width, BoardLayout.Height);

        using var card = isGl ? OffscreenGl.Open(BoardLayout.Width, BoardLayout.Height) : null;
        var gpu = TextureAtlas.Gpu;
        var info = new SKImageInfo(BoardLayout.Width, BoardLayout.Height, SKImageInfo.PlatformColorType, SKAlphaType.Premul);
        using var bareSurface = gpu == null ? SKSurface.Create(info) : SKSurface.Create(gpu, true, info);
        using var engineSurface = gpu == null ? SKSurface.Create(info) : SKSurface.Create(gpu, true, info);

        var layout = new BoardLayout();
        var bare = new BareBoard(layout, gpu);
        EngineBoard.Build(layout);
        Display.Target = new(engineSurface.Canvas, gpu != null, engineSurface);

        string way = isGl ? "OpenGL: until the last call is submitted, until the frame is finished" : "processor";
        Console.WriteLine($"{BoardLayout.Width} x {BoardLayout.Height}, {way}");
        Compare(gpu,
            ("bare calls", () => bare.Draw(bareSurface.Canvas)),
            ("engine, drawing", Display.Draw),
            ("engine, whole frame", () => GameLoop.Step(1 / 60f)));
        int moves = 0;
        Compare(gpu,
            ("bare calls", () => bare.Draw(bareSurface.Canvas)),
            ("engine, all moving", () => { EngineBoard.Move(layout, moves++); GameLoop.Step(1 / 60f); }));

        EngineBoard.Move(layout, 0);
        for (int i = 0; i < 20; i++) GameLoop.Step(1 / 60f);
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 100; i++) GameLoop.Step(1 / 60f);
        Console.WriteLine($"A resting frame allocates {(GC.GetAllocatedBytesForCurrentThread() - before) / 100} bytes.");

        if (folder != null)
        {
            Save(bareSurface, Path.Combine(folder, "bare.png"));
            Save(engineSurface, Path.Combine(folder, "engine.png"));
        }
    }

    // Takes turns, so that other load on the machine slows them all alike.
    static void Compare(GRContext? gpu, params (string Name, Action Draw)[] ways)
    {
        bool isGl = gpu != null;
        var submitted = ways.Select(_ => new List<double>()).ToArray();
        var finished = ways.Select(_ => new List<double>()).ToArray();
        for (int round = 0; round < 400; round++)
            for (int i = 0; i < ways.Length; i++)
            {
                long start = Stopwatch.GetTimestamp();
                ways[i].Draw();
                gpu?.Flush(true, false);
                double recorded = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
                gpu?.Submit(true);
                if (round < 60) continue;       // warm-up
                submitted[i].Add(recorded);
                finished[i].Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            }
        double basis = Median(isGl ? submitted[0] : finished[0]);
        for (int i = 0; i < ways.Length; i++)
        {
            double own = Median(isGl ? submitted[i] : finished[i]);
            string untilFinished = isGl ? $"{Median(finished[i]),7:F2} ms" : "";
            Console.WriteLine($"{ways[i].Name,-22} {own,7:F2} ms {untilFinished}  {own / basis:F2} times the bare calls");
        }
    }

    static double Median(List<double> times)
    {
        times.Sort();
        return times[times.Count / 2];
    }

    static void Save(SKSurface surface, string path)
    {
        using var image = surface.Snapshot();
        using var data = image.Encode(SKEncodedImageFormat.Png, 90);
        File.WriteAllBytes(path, data.ToArray());
    }
}
