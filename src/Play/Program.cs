// Starts the game, or shows a part of it to developers: see Options.Help.
using System.Reflection;
using Backend.Server;
using Engine;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Play;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.Framework;
using Veyra.Match3;
using Veyra.Progression;
using Veyra.Server;
using Veyra.UI;
using Veyra.Utilities;

const string Title = "Veyra", FirstScene = "scenes/boot", Framework = "framework/framework";
const string Icon = "art/gems/red", Backdrop = "art/board/background-office";

Terminal.Join();
try
{
    var options = Options.Read(args);
    if (options.WantsHelp)
    {
        Console.WriteLine(Options.Help);
        return 0;
    }
    string content = Prepare(options);
    if (options.WritesStoryFacts) return WriteStoryFacts();
    if (options.WritesManifest) return WriteManifest(content);
    if (options.Checks) return CheckContent();
    return options.Picture != null ? TakePicture(options, content) : OpenWindow(options, content);
}
catch (OptionException mistake)
{
    Console.Error.WriteLine(mistake.Message);
    return 2;
}
catch (Exception obstacle) when (obstacle is ContentException or DatabaseException or DirectoryNotFoundException or WindowException)
{
    Console.Error.WriteLine(obstacle.Message);
    return 1;
}

static string Prepare(Options options)
{
    // Tools and level tests don't touch the player's own folders.
    if (options is { Picture: null, Level: null, Checks: false, WritesStoryFacts: false, WritesManifest: false })
    {
        AppFolders.UseDeviceFolders(options.OpensCreator ? Title + " Creator" : Title);
        if (options.StartsGame) WarmUp.ForStart();
    }
    string content = ContentFolder.Choose(options.Content);
    if (options.OpensCreator && content.Contains("://"))
        throw new OptionException("--creator edits the content: name a folder, not a web address.");
    if (content.Contains("://"))
        ContentCatalogue.Open(RuntimeAddressableVariables.ContentAddress(content), AppFolders.Cache, ContentFolder.Choose(null));
    else ContentCatalogue.Open(content);
    if (options is { StartsGame: true, Server: null, Checks: false }) ServerConnection.ReadAhead();
    TypeCatalogue.Load(Assembly.Load("Larkspur"), Assembly.Load("Veyra"));
    // Scenes save data on the device, too. Keep the cache: creating all sounds again takes a while.
    if (SceneViewer.IsScene(options.Show)) AppFolders.Use(null, AppFolders.Cache);
    return content;
}

static int WriteStoryFacts()
{
    StoryFacts.Write();
    Console.WriteLine($"Written: {StoryFacts.FilePath}");
    return 0;
}

static int WriteManifest(string content)
{
    if (content.Contains("://")) throw new OptionException("--write-manifest writes into the content: name a folder, not a web address.");
    ContentManifest.Write(content);
    Console.WriteLine($"Written: {Path.Combine(content, ContentManifest.FileName)}");
    return 0;
}

static int CheckContent()
{
    var faults = ContentCheck.Run();
    foreach (var fault in faults) Console.WriteLine(fault.Message);
    Console.WriteLine(faults.Count == 0 ? "All content is in order." : faults.Count == 1 ? "1 error." : $"{faults.Count} errors.");
    return faults.Count == 0 ? 0 : 1;
}

static int OpenWindow(Options options, string content)
{
    GameLoop.Restart();
    ChooseLanguage(options);
    // Server, content and window take about equally long to open, so open them in parallel.
    var server = Background.Run(() => ChooseServer(options));
    if (options.StartsGame) ContentCatalogue.ReadAhead(FirstScene, Framework);
    (Display.BackdropColor, Display.BackdropTint) = (Color.Parse("#1A0F3C"), Color.Parse("#565488"));
    using var window = new GameWindow(Title, options.Drawing);
    Audio.OpenDevice();
    ShowIcon(window).Forget();
    ShowBackdrop().Forget();
    if (options.ExitAfter is { } seconds) EndAfter(seconds).Forget();
    try { server.GetAwaiter().GetResult(); }
    catch (Exception obstacle) when (obstacle is DatabaseException or ContentException)
    {
        Console.Error.WriteLine(obstacle.Message);
        StartFailure.Show(obstacle);
        window.Run();
        GameLoop.Close();
        return 1;
    }
    WarmUpAfterStart().Forget();
    using var viewer = Begin(options, content);
    if (options.StartsGame) LogArrival().Forget();
    window.Run();
    GameLoop.Close();
    ServerConnection.Close();
    return 0;
}

static int TakePicture(Options options, string content)
{
    const float frame = 1 / 60f;
    Background.RunsInline = true;
    GameLoop.Restart();
    ChooseLanguage(options);
    ChooseServer(options);
    Screen.Resize(options.Width, options.Height);
    using var viewer = Begin(options, content);
    if (viewer is { HasOpened: false }) return 1;
    for (float passed = 0; passed <= (options.ExitAfter ?? 0.5f); passed += frame) GameLoop.Step(frame);
    var film = new Film(options.Film.Count, options.Width, options.Height);
    for (int i = 0; i < options.Film.Count; i++)
    {
        film.Add(Display.RenderToPicture());
        for (float passed = 0; passed < options.Film.Seconds; passed += frame) GameLoop.Step(frame);
    }
    File.WriteAllBytes(options.Picture!, film.ToPng());
    GameLoop.Close();
    return 0;
}

static void ChooseLanguage(Options options)
{
    if (options.Language is { } language) Preferences.SetInt(LocManager.SelectedLanguagePlayerPrefKey, (int)language);
}

static void ChooseServer(Options options)
{
    if (options.Server is { } address)
    {
        if (options.Level != null) throw new OptionException("--level uses a temporary player, so it can't be combined with --server.");
        if (options.HasDebugTools)
            throw new OptionException("A hosted server decides who has debug tools: leave out --debug-tools.");
        if (SceneViewer.IsScene(options.Show))
            throw new OptionException("A scene is played by a temporary player, so it can't be combined with --server.");
        try { ServerConnection.Connect(address); }
        catch (ArgumentException mistake) { throw new OptionException(mistake.Message); }
    }
    else if (options.Level != null || SceneViewer.IsScene(options.Show))
        ServerConnection.Embedded.Options = ServerConnection.Embedded.Options with { EverybodyIsDeveloper = true };
    else if (options is { Show: null, OpensCreator: false }) ServerConnection.OpenOnDevice();
    if (options.HasDebugTools) ServerConnection.AllowDebugTools();
}

static TemplateViewer? Begin(Options options, string content)
{
    bool showsScene = SceneViewer.IsScene(options.Show);
    var viewer = options.Show is { } address && !showsScene ? new TemplateViewer(address, content) : null;
    if (showsScene) SceneViewer.Play(options.Show!).Forget();
    (LevelStart.Level, LevelStart.UsesTaps, LevelStart.PlaysItself) = (options.Level, options.Taps, options.PlaysItself);
    if (viewer is null) OpenScene(options.OpensCreator ? CharacterCreatorMenu.Scene : FirstScene).Forget();
    return viewer;
}

static async Task OpenScene(string address)
{
    try { await ContentCatalogue.InstantiateAsync(address); }
    catch (ContentException fault)
    {
        EngineLog.Error(fault.Message);
        StartFailure.Show(fault);
    }
}

static async Task ShowIcon(GameWindow window) => window.SetIcon(await ContentCatalogue.LoadAsync<Sprite>(Icon));

static async Task ShowBackdrop() => Display.Backdrop = await ContentCatalogue.LoadAsync<Sprite>(Backdrop);

// Any earlier, it would slow down the start itself.
static async Task WarmUpAfterStart()
{
    await Wait.Until(() => GameFrameworkBootstrapper.FrameworkInitialised);
    WarmUp.ForPlay(FirstUses.All);
}

// When players see that the game has started: the first screen has been drawn, and nothing covers it.
static async Task LogArrival()
{
    await Wait.Until(() => GameFrameworkBootstrapper.FrameworkInitialised && !GameFSM.FSM.IsInState("Loading"));
    var transitions = Service.Get<ILoadingTransitionService>();
    await Wait.Until(() => (Scenes.Find<PNL_Splash>() != null || Scenes.Find<PNL_Hub>() != null) && !transitions.IsCovering);
    await Wait.NextFrame();
    EngineLog.Info($"Arrived at {(GameFSM.FSM.IsInState("Splash") ? "the title" : "home")}");
}

static async Task EndAfter(float seconds)
{
    await Wait.UnscaledSeconds(seconds);
    GameLoop.Quit();
}
