using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Framework;
using Veyra.UI;
using Veyra.Utilities;

namespace Veyra.Tests.Framework;

public sealed class BootTests : GameTest
{
    static void OpenFirstScene() => ContentCatalogue.InstantiateAsync("scenes/boot").Forget();

    static bool IsOnScreen(string words) => Scenes.FindAll<Label>().Any(label => label.IsActiveAndEnabled && label.Text.Contains(words));

    static void CopyContent(string folder)
    {
        foreach (string file in Directory.GetFiles(GameContent.Folder, "*", SearchOption.AllDirectories))
        {
            string copy = Path.Combine(folder, Path.GetRelativePath(GameContent.Folder, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy);
        }
    }

    [Fact]
    public void The_game_starts_from_its_first_scene()
    {
        int started = 0;
        bool wasInitialised = false;
        EventManager.Listen<GameStartupCompleteEvent>((sender, _) =>
        {
            started++;
            wasInitialised = GameFrameworkBootstrapper.FrameworkInitialised && ReferenceEquals(sender, GameFrameworkBootstrapper.Instance);
        });
        OpenFirstScene();
        StepUntil(() => GameFrameworkBootstrapper.Instance != null);
        Assert.Equal("Loading", GameFSM.FSM.CurrentStatePath);
        // From the first scene's loading screen to the panel service's, there is always exactly one on screen, with a text.
        StepUntil(() =>
        {
            Assert.NotEmpty(Assert.Single(Scenes.FindAll<PNL_Loading>()).GetComponentInChildren<Label>()!.Text);
            return started > 0;
        });
        Assert.True(wasInitialised);
        StepUntil(() => !GameFSM.FSM.IsInState("Loading"));
        Step(10);
        Assert.Equal((1, "Splash", 179), (started, GameFSM.FSM.CurrentStatePath, RuntimeAddressableVariables.BuildVersion));
        Assert.Null(Scenes.Find<GameFrameworkLoader>());
        Assert.Null(Scenes.Find<InitialSplashScreen>());
        Assert.Equal([UIPanelIds.Splash], Service.Get<UIPanelService>().ActivePanels);
        Assert.DoesNotContain(Log, line => line.Kind != LogKind.Info);
    }

    sealed class Librarian : IServiceAsync
    {
        public string EssentialsLoadingMessage => "Sorting the books";
        public string FinalLoadingMessage => "Dusting the shelves";
        public Task InitEssentials() => Wait.Frames(3).AsTask();
        public Task InitFinal() => Wait.Frames(3).AsTask();
    }

    [Fact]
    public void The_loading_screen_shows_what_each_service_is_doing()
    {
        ContentCatalogue.Load<SceneObject>("screens/system/loading").Instantiate();
        var told = new List<string>();
        var start =
            new ServiceProvider([typeof(Librarian)], includeTestServices: false, injectStaticDependencies: false).InitServicesAsync();
        StepUntil(() =>
        {
            told.AddRange(Scenes.FindAll<Label>().Select(label => label.Text).Where(text => text != told.LastOrDefault()));
            return start.IsCompleted;
        });
        Assert.Equal(["Sorting the books", "Dusting the shelves"], told.Where(text => text.Length > 0 && text != "Loading..."));
    }

    /// <summary>The server has only a newer build than the program's own, and may fail each request for a changed file once.</summary>
    [Theory]
    [InlineData(false), InlineData(true)]
    public void Starting_from_the_web_downloads_only_new_content_even_if_requests_fail(bool requestsFail)
    {
        string folder = Directory.CreateTempSubdirectory("web-").FullName, build = $"{folder}/2.6.1/180";
        CopyContent(build);
        string[] changed =
            ["art/places/tram.svg", "framework/framework.xml", "places/tram.xml", "sounds/music.sounds.json", "texts/shell.tsv"];
        foreach (string file in changed) File.AppendAllText($"{build}/{file}", "\n");
        File.WriteAllText($"{build}/texts/shell.tsv", File.ReadAllText($"{build}/texts/shell.tsv").Replace("\tFull\t", "\tBrimful\t"));
        ContentManifest.Write(build);
        File.WriteAllText($"{folder}/2.6.1/latest.txt", "180");
        using (var web = new WebFolder(folder))
        {
            if (requestsFail)
                web.Failing.AddRange([.. changed.Append("manifest.json").Select(file => $"/2.6.1/180/{file}"), "/2.6.1/latest.txt"]);
            ContentCatalogue.Open(RuntimeAddressableVariables.ContentAddress(web.Address), $"{folder}/cache", GameContent.Folder);
            OpenFirstScene();
            StepUntilReal(() =>
            {
                if (IsOnScreen("Try again")) Mouse.Click(Scenes.FindAll<Label>().Single(label => label.Text == "Try again"));
                return GameFrameworkBootstrapper.FrameworkInitialised;
            });
            // Texts that didn't arrive in time stay as built in until the next start.
            string text = LocManager.GetTextViaLocHashID(new LocStruct(new("Hearts_Full")));
            Assert.Equal((requestsFail ? "Full" : "Brimful", 0), (text, web.Failing.Count));
            var fetched = web.Asked.Where(path => path.StartsWith("/2.6.1/180/")).Select(path => path["/2.6.1/180/".Length..]);
            Assert.Equal(changed, fetched.Distinct().Except(["manifest.json"]).Order());
            Assert.NotEmpty(Audio.Names);
        }
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void A_damaged_framework_file_is_tried_three_times_and_then_reported()
    {
        string folder = Directory.CreateTempSubdirectory("boot-").FullName;
        CopyContent(folder);
        File.WriteAllText($"{folder}/framework/framework.xml", "<Object><GameFrameworkBootstraper /></Object>");
        ContentCatalogue.Open(folder);
        OpenFirstScene();
        StepUntil(() => IsOnScreen("framework.xml(1)"));
        Assert.Equal(3, Log.Count(line => line.Kind == LogKind.Exception && line.Message.Contains("framework/framework.xml(1)")));
        Assert.Contains(Log, line => line.Message == "The game can't start: its framework could not be created in 3 attempts.");
        Assert.InRange(Clock.Time, 6, 6.5);
        InputFeed.Press(Key.Escape);
        Step();
        Assert.True(GameLoop.IsQuitting);
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void A_framework_without_settings_says_what_is_missing()
    {
        new SceneObject("GameFramework").AddComponent<GameFrameworkBootstrapper>();
        Assert.Contains(Log,
            line => line.Message == "InvalidOperationException: gameSettings has not been set on GameFrameworkBootstrapper component");
        Assert.Equal("Game FSM has not been initialised", Assert.Throws<InvalidOperationException>(() => GameFSM.FSM).Message);
    }
}
