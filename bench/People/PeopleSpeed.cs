using System.Numerics;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.CharacterCreator;

namespace Bench;

static class PeopleSpeed
{
    [Measurement("people", "three people on stage, a change of clothes, a grid of icons, and memory", "[gl]")]
    static void Run(string[] arguments)
    {
        using var stage = new Stage(arguments);
        stage.StartGame();
        Service.Get<UIPanelService>().HideAll();
        stage.Step(120);
        stage.Report("nobody");

        // As in a scene: almost as tall as the screen, and cropped at the knees.
        float unit = 2 * Camera.Main!.OrthographicSize / 1080;
        var people = new[] { ("maren", "Talking"), ("judge", "Happy_04"), ("PresetFemale1", "Talking_04") }
            .Select((actor, index) => Show(stage, actor.Item1, actor.Item2, new Vector3((index - 1) * 520, -860, 0) * unit, unit)).ToList();
        stage.Step(1800);
        stage.Report("three who talk and laugh");

        var styles = Service.Get<CharacterCustomisationService>();
        var clothes = new[] { "ClothingTop", "ClothingOutfit" }.SelectMany(slot => styles.GetCategoryStyleData("Female", slot)).ToList();
        async Task Dress(int turn)
        {
            await people[2].ShowPreviewStyle([clothes[turn % clothes.Count].StyleId]);
            int dressedIn = Clock.Frame;
            await Wait.Until(() => Clock.Frame > dressedIn && !people[2].MeshRenderer.IsBehind);
        }
        Report(stage, "a new garment", clothes.Count, Dress);
        long before = MemoryAfter(stage, 200, Dress);
        Console.WriteLine($"{"a hundred more",-28} {(MemoryAfter(stage, 100, Dress) - before) / 1024} kB more memory");

        var icons = Service.Get<StyleIconRenderService>();
        var hair = styles.GetCategoryStyleData("Female", "Hair");
        Report(stage, "twelve icons", 5, _ => Task.WhenAll(hair.Take(12).Select(style => icons.RenderStyleIcon(style, null, null))));
    }

    static VeyraCharacterSkinHandler Show(Stage stage, string actor, string mood, Vector3 place, float scale)
    {
        var lending = Service.Get<CharacterPoolService>().GetCharacter(new(scale), Layer.Default, new SceneObject(actor).Transform);
        stage.StepUntil(() => lending.IsCompleted);
        var person = lending.Result;
        var dressing = person.LoadCharacterSkin(actor);
        stage.StepUntil(() => dressing.IsCompleted);
        person.Transform.Position = Camera.Main!.Transform.Position with { Z = 0 } + place;
        person.PlayBodyMoodAnimation(person.AnimationPath(mood));
        person.ShowCharacter();
        return person;
    }

    /// <summary>Prints how long a change takes to appear at the real frame rate, and the slowest frame meanwhile.</summary>
    static void Report(Stage stage, string what, int turns, Func<int, Task> begin)
    {
        var (waits, frames) = (new List<double>(), new List<double>());
        for (int turn = 0; turn < turns; turn++)
        {
            double start = Clock.RealTimeSinceStart;
            long begun = ThreadTime.Now;
            var work = begin(turn);
            double own = (ThreadTime.Now - begun) / 1e6;
            for (int frame = 1; frame == 1 || !work.IsCompleted; frame++, own = 0)
            {
                frames.Add(own + stage.Step());
                SpinWait.SpinUntil(() => Clock.RealTimeSinceStart - start >= frame * Stage.FrameSeconds);
            }
            waits.Add((Clock.RealTimeSinceStart - start) * 1000);
        }
        waits.Sort();
        frames.Sort();
        Console.WriteLine($"{what,-28} seen after {waits[turns / 2]:F0} ms, at worst {waits[^1]:F0} ms; "
            + $"median frame {frames[frames.Count / 2]:F2} ms, slowest {frames[^1]:F2} ms");
    }

    /// <summary>In bytes, including the drawing library's memory.</summary>
    static long MemoryAfter(Stage stage, int turns, Func<int, Task> begin)
    {
        for (int turn = 0; turn < turns; turn++)
        {
            var work = begin(turn);
            stage.StepUntil(() => work.IsCompleted);
            stage.Step();
        }
        GC.Collect();
        GC.WaitForPendingFinalizers();
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        return Environment.WorkingSet;
    }
}
