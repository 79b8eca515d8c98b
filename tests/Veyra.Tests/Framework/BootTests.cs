using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Framework;
using Veyra.UI;
using Veyra.Utilities;

namespace Veyra.Tests.Framework;

public sealed class BootTests : GameTest
{
    static void OpenFirstScene() => ContentCatalogue.InstantiateAsync("scenes/boot").Forget();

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
        // From the first scene's loading screen to the panel service's, there is always one to be seen, which says something.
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
    public void The_loading_screen_tells_what_services_are_at()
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

    /// <summary>The first scene comes from the build that the program was made with, all else from the latest.</summary>
    [Fact]
    public void The_game_starts_from_the_web_as_well()
    {
        string folder = Directory.CreateTempSubdirectory("web-").FullName;
        string[] builds = [$"{folder}/2.6.1/179", $"{folder}/2.6.1/180"];
        foreach (string build in builds)
        {
            foreach (string file in Directory.GetFiles(GameContent.Folder, "*", SearchOption.AllDirectories))
            {
                string copy = Path.Combine(build, Path.GetRelativePath(GameContent.Folder, file));
                Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
                File.Copy(file, copy);
            }
            ContentManifest.Write(build);
        }
        File.WriteAllText($"{folder}/2.6.1/latest.txt", "180");
        using (var web = new WebFolder(folder))
        {
            ContentCatalogue.Open(RuntimeAddressableVariables.ContentAddress(web.Address), $"{folder}/cache", GameContent.Folder);
            OpenFirstScene();
            StepUntilReal(() => GameFrameworkBootstrapper.FrameworkInitialised);
            Assert.Contains("/2.6.1/179/scenes/boot.xml", web.Asked);
            Assert.Contains("/2.6.1/180/manifest.json", web.Asked);
        }
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void Without_a_framework_it_tries_three_times_and_says_so()
    {
        string folder = Directory.CreateTempSubdirectory("boot-").FullName;
        Directory.CreateDirectory($"{folder}/scenes");
        File.WriteAllText($"{folder}/scenes/boot.xml",
            "<Object><GameFrameworkLoader gameFrameworkTemplate=\"framework/framework\" /></Object>");
        ContentCatalogue.Open(folder);
        OpenFirstScene();
        StepUntil(() => Log.Any(line => line.Message.StartsWith("Finished loading Game Framework")));
        Directory.Delete(folder, recursive: true);
        Assert.Equal(3, Log.Count(line => line.Kind == LogKind.Exception && line.Message.Contains("framework/framework")));
        Assert.Contains(Log, line => line.Message == "The game can't start: its framework could not be created in 3 attempts.");
        Assert.InRange(Clock.Time, 6, 6.5);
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
