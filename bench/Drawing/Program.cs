// What one frame of a busy board costs through the engine, and by the best bare calls, in the same run:
//   dotnet run -c Release --project bench/Drawing                      on the processor
//   xvfb-run -a dotnet run -c Release --project bench/Drawing -- gl    through OpenGL
// A folder as a last argument receives both frames as pictures.
using System.Diagnostics;
using Drawing;
using Engine;
using SkiaSharp;

bool isGl = args.Contains("gl");
string? folder = args.LastOrDefault(a => a != "gl");
TypeCatalogue.Load();
GameLoop.Restart();
Screen.Resize(BoardLayout.Width, BoardLayout.Height);

using var gpu = isGl ? OffscreenGl.Open() : null;
if (gpu != null) TextureAtlas.Open(gpu);
var info = new SKImageInfo(BoardLayout.Width, BoardLayout.Height, SKImageInfo.PlatformColorType, SKAlphaType.Premul);
using var bareSurface = gpu == null ? SKSurface.Create(info) : SKSurface.Create(gpu, true, info);
using var engineSurface = gpu == null ? SKSurface.Create(info) : SKSurface.Create(gpu, true, info);

var layout = new BoardLayout();
var bare = new BareBoard(layout, gpu);
EngineBoard.Build(layout);
Display.Target = new(engineSurface.Canvas, gpu != null, engineSurface);

Console.WriteLine($"{BoardLayout.Width} x {BoardLayout.Height}, {(isGl ? "OpenGL: until the last call is submitted, until the frame is finished" : "processor")}");
Measure(
    ("bare calls", () => bare.Draw(bareSurface.Canvas)),
    ("engine, drawing", Display.Draw),
    ("engine, whole frame", () => GameLoop.Step(1 / 60f)));
int moves = 0;
Measure(
    ("bare calls", () => bare.Draw(bareSurface.Canvas)),
    ("engine, all moving", () => { EngineBoard.Move(layout, moves++); GameLoop.Step(1 / 60f); }));

EngineBoard.Move(layout, 0);
for (int i = 0; i < 20; i++) GameLoop.Step(1 / 60f);
long before = GC.GetAllocatedBytesForCurrentThread();
for (int i = 0; i < 100; i++) GameLoop.Step(1 / 60f);
Console.WriteLine($"A resting frame allocates {(GC.GetAllocatedBytesForCurrentThread() - before) / 100} bytes.");

if (folder != null)
{
    Save(bareSurface, "bare");
    Save(engineSurface, "engine");
}

// By turns, so that whatever else the machine does slows all alike.
void Measure(params (string Name, Action Draw)[] ways)
{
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
            if (round < 60) continue;       // until all is made ready and the program has warmed up
            submitted[i].Add(recorded);
            finished[i].Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
    double basis = Median(isGl ? submitted[0] : finished[0]);
    for (int i = 0; i < ways.Length; i++)
    {
        double own = Median(isGl ? submitted[i] : finished[i]);
        Console.WriteLine($"{ways[i].Name,-22} {own,7:F2} ms {(isGl ? $"{Median(finished[i]),7:F2} ms" : "")}  {own / basis:F2} times the bare calls");
    }
}

static double Median(List<double> times)
{
    times.Sort();
    return times[times.Count / 2];
}

void Save(SKSurface surface, string name)
{
    using var image = surface.Snapshot();
    using var data = image.Encode(SKEncodedImageFormat.Png, 90);
    File.WriteAllBytes(Path.Combine(folder!, $"{(isGl ? "gl" : "cpu")}-{name}.png"), data.ToArray());
}
