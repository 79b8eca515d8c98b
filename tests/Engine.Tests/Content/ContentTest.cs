using System.Reflection;

namespace Engine.Tests;

/// <summary>Starts each test with an empty content folder of its own.</summary>
public abstract class ContentTest : EngineTest
{
    protected readonly string Folder = Directory.CreateTempSubdirectory("content-").FullName;

    /// <inheritdoc/>
    protected ContentTest(params Assembly[] layers) : base(layers) => ContentCatalogue.Open(Folder);

    protected void Write(string path, string text)
    {
        string file = Path.Combine(Folder, path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, text);
        ContentCatalogue.Reload();
    }

    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(Folder, recursive: true);
    }
}
