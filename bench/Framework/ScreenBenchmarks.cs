using System.Text;
using BenchmarkDotNet.Attributes;

namespace Bench;

/// <summary>120 screens of 60 objects, as many as the game has: loading them all, and instantiating an inactive copy of each.</summary>
[MemoryDiagnoser]
public class ScreenBenchmarks
{
    const int Screens = 120, Rows = 19;

    readonly string folder = Directory.CreateTempSubdirectory("screens-").FullName;

    [GlobalSetup]
    public void Write()
    {
        TypeCatalogue.Load(typeof(ScreenBenchmarks).Assembly);
        File.WriteAllText(Path.Combine(folder, "row.xml"), """
            <Object name="Row" rect="center 0 0 400x80">
              <Offer name="text" field="#Text.text" /><Offer name="press" field="#.press" />
              <Image color="#FFEEDD" /><Button />
              <Object name="Text"><Label fontSize="32" color="#23165E" /></Object>
              <Object name="Icon" rect="left 8 0 64x64"><Image /></Object>
            </Object>
            """);
        for (int screen = 0; screen < Screens; screen++)
        {
            var xml = new StringBuilder(
                $"<Object name=\"Screen {screen}\" rect=\"fill\" layer=\"UI\"><ScreenPanel title=\"#Title\" rows=\"#List\" />\n");
            xml.AppendLine("<Object name=\"Title\" rect=\"top 0 -40 600x80\"><Label text=\"Title\" fontSize=\"48\" /></Object><Object "
                + "name=\"List\"><VerticalLayoutGroup spacing=\"8\" />");
            for (int row = 0; row < Rows; row++)
                xml.AppendLine($"<Use name=\"Row {row}\" template=\"row\" text=\"ROW_{row}\" press=\"ScreenPanel.Choose({row})\" />");
            File.WriteAllText(Path.Combine(folder, $"screen-{screen}.xml"), xml.Append("</Object></Object>").ToString());
        }
        ContentCatalogue.Open(folder);
        GameLoop.Restart();
    }

    [IterationSetup]
    public void Empty() => GameLoop.Restart();

    [Benchmark]
    public int ReadAndCopy()
    {
        for (int screen = 0; screen < Screens; screen++) ContentCatalogue.Load<SceneObject>($"screen-{screen}").Instantiate(inactive: true);
        return Scenes.Current.Roots.Count;
    }

    [GlobalCleanup]
    public void Remove() => Directory.Delete(folder, recursive: true);
}

/// <summary>What a screen's component typically holds: references to its objects, and operations for its buttons.</summary>
public sealed class ScreenPanel : Component
{
    public Label title = null!;
    public SceneObject rows = null!;

    public int Chosen { get; private set; }

    public void Choose(int row) => Chosen = row;
}
