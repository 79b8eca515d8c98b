// Lets the game play a level by itself and tells what its frames cost, from the rules to the last call that draws:
//   dotnet run -c Release --project bench/Frames -- content 3                       on the processor, a quarter of the pixels
//   xvfb-run -a dotnet run -c Release --project bench/Frames -- content 3 gl        through OpenGL, in full size
// The slowest frame is named with what the level was at, and the memory says whether a long level makes it grow.
using Drawing;
using Engine;
using Larkspur.GameFramework;
using SkiaSharp;
using Veyra.Match3;

const int FramesToWarmUp = 600, FramesToMeasure = 3600, FramesToRest = 120;

if (args.Length < 2 || !int.TryParse(args[1], out int number))
{
    Console.Error.WriteLine("Write the content folder and the number of a level, such as: content 3");
    return 2;
}
bool isGl = args.Contains("gl");
var (width, height) = isGl ? (1920, 1080) : (960, 540);
TypeCatalogue.Load(typeof(Service).Assembly, typeof(BoardUI).Assembly);
ContentCatalogue.Open(args[0]);
GameLoop.Restart();
Screen.Resize(width, height);
using var gpu = isGl ? OffscreenGl.Open() : null;
if (gpu != null) TextureAtlas.Open(gpu);
var info = new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul);
using var pixels = new SKBitmap(info);
using var surface = gpu == null ? SKSurface.Create(info, pixels.GetPixels(), pixels.RowBytes) : SKSurface.Create(gpu, true, info);
using var map = gpu == null ? pixels.PeekPixels() : null;
Display.Target = new(surface.Canvas, gpu != null, surface, map);       // as the window does

Chance.Seed(1);        // each run plays the same moves
(LevelStart.Level, LevelStart.PlaysItself) = (number, true);
ContentCatalogue.InstantiateAsync("scenes/boot").Forget();
ProgramLoad.Run(ProgramLoadStage.AfterFirstScene);
var times = new List<double>();
double slowest = 0;
string slowestMoment = "";
long memory = 0;
for (int frame = 0; frame < FramesToWarmUp + FramesToMeasure; frame++)
{
    if (Service.TryGet<Match3Service>()?.BoardController is { } controller) KeepPlaying(controller);
    long start = ThreadTime.Now;
    GameLoop.Step(1 / 60f);
    gpu?.Flush(true, false);
    double taken = (ThreadTime.Now - start) / 1e6;
    gpu?.Submit(true);
    if (frame == FramesToWarmUp) memory = GC.GetTotalMemory(true);
    if (frame <= FramesToWarmUp) continue;
    times.Add(taken);
    if (taken <= slowest) continue;
    slowest = taken;
    slowestMoment = $"frame {frame}, {Service.Get<Match3Service>().BoardController?.TurnsMade} moves made";
}
times.Sort();
Console.WriteLine($"{width} x {height}, {(isGl ? "OpenGL, until the last call is submitted" : "processor")}: median {times[times.Count / 2]:F2} ms, "
    + $"one in a hundred above {times[times.Count * 99 / 100]:F2} ms, slowest {slowest:F2} ms ({slowestMoment})");
Console.WriteLine($"Memory grew by {(GC.GetTotalMemory(true) - memory) / 1024} kB.");
Console.WriteLine($"A frame at rest allocates {MeasureRest()} bytes.");
return 0;

// The board has come to rest and doesn't give hints yet. Half of the frames allocate no more than this.
long MeasureRest()
{
    Service.Get<Match3Service>().BoardUI!.AISimulateStrategy = null;
    int rested = 0;
    for (int frame = 0; frame < FramesToMeasure && rested < FramesToRest; frame++)
    {
        GameLoop.Step(1 / 60f);
        rested = Service.Get<Match3Service>().BoardController!.BoardState.AtRest ? rested + 1 : 0;
    }
    var allocated = new long[FramesToRest];
    for (int frame = 0; frame < FramesToRest; frame++)
    {
        long before = GC.GetAllocatedBytesForCurrentThread();
        GameLoop.Step(1 / 60f);
        allocated[frame] = GC.GetAllocatedBytesForCurrentThread() - before;
    }
    Array.Sort(allocated);
    return allocated[FramesToRest / 2];
}

// The level never ends: no turn is used up, and nothing counts.
static void KeepPlaying(BoardController controller)
{
    controller.Level.TurnCount = 0;
    if (controller.TurnsRemaining < 5) controller.AddTurns(10);
    foreach (var goal in controller.Goals)
        foreach (var target in goal.GetTargets()) target.CurrentCount = 0;
}
