using System.Diagnostics;
using Veyra.StoryScenes;

namespace Bench;

static class StorySpeed
{
    [Measurement("story", "reading and checking all scenes, and making the graph of the longest")]
    static void Run(string[] arguments)
    {
        Stage.OpenContent();
        long start = Stopwatch.GetTimestamp();
        int faults = new StoryCheck().Check().Count();
        Console.WriteLine($"All scenes, the first time: {Stopwatch.GetElapsedTime(start).TotalMilliseconds:F0} ms, {faults} faults");

        var longest = Screenplay.LoadAll().MaxBy(play => play.Texts.Count)!;
        start = Stopwatch.GetTimestamp();
        var scene = SceneBuilder.Build(longest);
        Console.WriteLine($"{longest.Address}, {scene.NodesCount} nodes: {Stopwatch.GetElapsedTime(start).TotalMilliseconds:F2} ms");
    }
}
