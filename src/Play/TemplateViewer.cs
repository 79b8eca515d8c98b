using Engine;
using Larkspur.Localisation;

namespace Play;

/// <summary>Shows a single template, with a camera and canvas if it has none, and rebuilds it whenever a content file is saved.</summary>
sealed class TemplateViewer : IDisposable
{
    /// <summary>Editors write a file in several steps; wait until they are done.</summary>
    const float SecondsUntilReload = 0.2f;

    /// <summary>Contains the fonts of each language.</summary>
    const string Languages = "framework/languages";

    readonly string address;
    readonly FileSystemWatcher? watcher;
    int changes;

    public TemplateViewer(string address, string content)
    {
        this.address = address;
        HasOpened = Open();
        if (!Directory.Exists(content)) return;
        watcher = new(content) { IncludeSubdirectories = true };
        watcher.Changed += (_, _) => NoteChange();
        watcher.Created += (_, _) => NoteChange();
        watcher.Renamed += (_, _) => NoteChange();
        watcher.EnableRaisingEvents = true;
    }

    /// <summary>Whether the template could be opened the first time.</summary>
    public bool HasOpened { get; }

    void NoteChange()
    {
        int change = Interlocked.Increment(ref changes);
        MainThread.Post(() => ReloadAfter(change).Forget());
    }

    async Task ReloadAfter(int change)
    {
        await Wait.UnscaledSeconds(SecondsUntilReload);
        if (change != Volatile.Read(ref changes)) return;
        ContentCatalogue.Reload();
        if (Open()) EngineLog.Info($"{address} was loaded again.");
    }

    /// <summary>If the template has an error, the previous one stays, and the log names the file, the line and the fix.</summary>
    bool Open()
    {
        SceneObject template;
        try { template = ContentCatalogue.Load<SceneObject>(address); }
        catch (ContentException fault)
        {
            EngineLog.Error(fault.Message);
            return false;
        }
        Scenes.Open(address);
        bool hasCamera = template.GetComponentInChildren<Camera>(includeInactive: true) != null;
        bool needsCanvas = template.Rect != null && template.GetComponent<Canvas>() == null;
        if (!hasCamera) AddCameras();
        if (template.GetComponentInChildren<LocManager>(includeInactive: true) == null)
            ContentCatalogue.Load<SceneObject>(Languages).Instantiate();
        var tables = ContentCatalogue.FindLocationsAsync("Texts").GetAwaiter().GetResult();
        LocManager.RuntimeInitialise([.. tables.Select(table => TextAsset.Load(table.PrimaryKey))]).Forget();
        template.Instantiate(needsCanvas ? AddCanvas() : null);
        return true;
    }

    static void AddCameras()
    {
        var main = new SceneObject("Main camera") { Tag = Camera.MainTag }.AddComponent<Camera>();
        main.Layers = Layer.All & ~Layer.UI;
        main.BackgroundColor = Color.Parse("#565488");
        var overlay = new SceneObject("Interface camera").AddComponent<Camera>();
        (overlay.FollowsMain, overlay.Clear, overlay.Order, overlay.Layers) = (true, CameraClear.Depth, 1, Layer.UI);
    }

    static SceneObject AddCanvas()
    {
        var canvas = new SceneObject("Canvas", isInterface: true) { Layer = Layer.UI };
        canvas.AddComponent<CanvasScaler>();
        canvas.AddComponent<Canvas>();
        return canvas;
    }

    public void Dispose() => watcher?.Dispose();
}
