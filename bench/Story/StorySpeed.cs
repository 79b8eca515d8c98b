using Veyra.StoryScenes;

namespace Bench;

static class StorySpeed
{
    [Measurement("story", "reading and checking all scenes for the first time, and rebuilding their graphs")]
    static void Run(string[] arguments)
    {
        Stage.OpenContent();
        List<Screenplay> plays = [];
        Time("The cast, places, clothes and things", () => _ = new StoryNames());
        Time("Reading all scenes", () => plays = Screenplay.LoadAll());
        Time("Making their graphs", () => plays.ForEach(play => ContentCatalogue.Load<NarrativeGraph>(play.Address)));
        Time("Checking them", () => _ = new StoryCheck().Check().Count());
        Time("Making their graphs again", () => plays.ForEach(play => SceneBuilder.Build(play)));
    }

    static void Time(string what, Action work)
    {
        long start = ThreadTime.Now;
        work();
        Console.WriteLine($"{what,-38} {(ThreadTime.Now - start) / 1e6,6:F0} ms");
    }
}
