using Backend.Client;
using Backend.Server;
using Backend.Tests;
using Backend.Transport;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Newtonsoft.Json.Linq;
using Veyra.Core;
using Veyra.Server;
using Veyra.UI;

namespace Veyra.Tests;

/// <summary>The player's progress before a test begins. By default, they have just finished the first scene.</summary>
public sealed record Player
{
    /// <summary>The level of a player who has won them all, and plays the endless ones.</summary>
    public static int PastLastLevel => ContentCatalogue.Load<VeyraServerSettings>("settings/server-settings").MaxMatch3Level + 1;

    /// <summary>The next level to play.</summary>
    public int Level { get; init; } = 1;

    /// <summary>
    /// The current chapter of the main story. All earlier ones are finished and their rewards claimed, and its gate is open.
    /// </summary>
    public int Chapter { get; init; }

    /// <summary>How many of that chapter's tasks are done. With none, in chapter 0, the player is new.</summary>
    public int TasksDone { get; init; } = 1;

    public int Coins { get; init; } = 200;
    public int Credits { get; init; } = 20;
    public int Stars { get; init; }
    public int Reputation { get; init; }

    /// <summary>The first one returns 25 minutes after the start.</summary>
    public int MissingLives { get; init; }

    /// <summary>Quantities by catalogue id.</summary>
    public Dictionary<string, int> Items { get; init; } = [];

    /// <summary>The remaining lessons; null for all of them.</summary>
    public FTUESectionId[]? LessonsLeft { get; init; } = [];

    /// <summary>Whether today's daily reward hasn't been claimed yet.</summary>
    public bool AwaitsDailyReward { get; init; }

    /// <summary>The server accepts whatever a developer saves.</summary>
    public bool IsDeveloper { get; init; }

    /// <summary>How many furnishing tasks are done, with their prizes claimed.</summary>
    public int Furnished { get; init; }

    /// <summary>More members of the core data, by JSON name: <c>new { Streak = 3, SPPts = 12 }</c>.</summary>
    public object? Core { get; init; }

    /// <summary>Edits the story progress before it is stored.</summary>
    public Action<Narrative>? Story { get; init; }
}

// Runs the game on its own server, with a clock driven by the frames.
public abstract partial class PlayedGameTest
{
    /// <summary>The start of every test, unless it sets <see cref="Now"/> first: a Wednesday at noon.</summary>
    protected static readonly DateTime FirstDay = new(2026, 3, 4, 12, 0, 0, DateTimeKind.Utc);

    static DateTime timeAtStart;
    static string? folder;

    protected PlayedGameTest() => timeAtStart = FirstDay;

    /// <summary>The time on device and server. Frames advance it; set it to skip days.</summary>
    protected static DateTime Now
    {
        get => timeAtStart.AddSeconds(Clock.UnscaledTime);
        set => timeAtStart = value.AddSeconds(-Clock.UnscaledTime);
    }

    /// <summary>Makes calls fail, lose their answers or wait, and lists them. Each start of the game gets a new one.</summary>
    protected static UnreliableTransport Network { get; private set; } = null!;

    protected static User User => ServerService.User;

    /// <summary>Starts the game for the first time, or again after <see cref="CloseGame"/>.</summary>
    protected static void StartGame()
    {
        BeginToStartGame();
        StepUntil(() => GameFrameworkBootstrapper.FrameworkInitialised && !GameFSM.FSM.IsInState("Loading"));
        StepUntil(() => !Service.Get<ILoadingTransitionService>().IsCovering && !Panels.PanelsAnimating, seconds: 0.1f);
    }

    protected static void StartGame(Player player)
    {
        Store(player);
        StartGame();
    }

    /// <summary>Starts the game, and dismisses the popups that greet the player.</summary>
    protected static void ComeHome(Player player)
    {
        StartGame(player);
        DismissGreetings();
    }

    /// <summary>Closes popups unread, until the home screen is at rest.</summary>
    protected static void DismissGreetings() => StepUntil(() =>
    {
        if (ModalPanel.Top?.GetComponent<UIPanel>() is { IsAnimating: false } popup) popup.UI_ClosePopup_Cancel();
        return FSM_HubWorld.CompletelyInMainMenu && ModalPanel.Top is null && !Panels.PanelsAnimating && !BackKey.IsHeldUp;
    }, seconds: 0.1f);

    /// <summary>For tests of the start itself: no frame has run yet.</summary>
    protected static void BeginToStartGame()
    {
        OpenServer();
        Screen.Resize(1920, 1080);
        ContentCatalogue.InstantiateAsync("scenes/boot").Forget();
    }

    /// <summary>Closes the window, but keeps the server's database, the device's preferences and the time.</summary>
    protected static void CloseGame()
    {
        var now = Now;
        GameLoop.Close();
        GameLoop.Restart();
        (Now, Network) = (now, null!);
    }

    protected static void RestartGame()
    {
        CloseGame();
        StartGame();
    }

    /// <summary>Runs frames until the task has completed, and returns its result.</summary>
    protected static T Await<T>(Task<T> work)
    {
        Await((Task)work);
        return work.Result;
    }

    protected static void Await(Task work)
    {
        StepUntil(() => work.IsCompleted, seconds: 0.05f);
        work.GetAwaiter().GetResult();
    }

    /// <summary>Gives the player an item or a currency during the game.</summary>
    protected static void Give(string id, int amount = 1)
    {
        OnServer(User.UserData.UserMasterId, call => call.Inventory.Grant(id, amount));
        Await(User.FetchInventory());
    }

    /// <summary>Changes the settings that the server will send. Call it before the start.</summary>
    protected static void ChangeSettings(Action<JToken> edit, string file = ServerContent.SettingsFile)
    {
        OpenServer();
        ServerConnection.Embedded.Content = ServerConnection.Embedded.Content.With(file, edit);
    }

    /// <summary>Changes a player's data on the server, behind the game's back.</summary>
    private protected static void OnServer(string playerId, Action<Call> change)
    {
        using var database = SqliteDatabase.Open(Path.Combine(AppFolders.Data, ServerConnection.DatabaseFile));
        database.InTransaction(sql =>
        {
            var call = new Call(sql, ServerConnection.Embedded.Content, ServerConnection.Embedded.Options, playerId, Now);
            change(call);
            call.Saves.WriteChanges();
            return true;
        });
    }

    /// <summary>Stores this device's player on the server, before the game starts.</summary>
    protected static void Store(Player player)
    {
        OpenServer();
        var server = ServerConnection.Embedded;
        var api = new ClientAPI(ServerConnection.Settings);
        string id = Await(api.LoginAsync(LoginKind.Device, "Standalone-" + Device.Id, createAccount: true)).Result!.PlayerId;
        server.Options = server.Options with { EverybodyIsDeveloper = true };
        Dictionary<string, JToken> objects =
            new() { [SaveKeys.CoreData] = CoreDataOf(player), [SaveKeys.SecondaryData] = SecondaryDataOf(player) };
        Assert.Null(Await(new DataAPI(api.Settings, api.Context).SetObjectsAsync(objects)).Error);
        Assert.Null(
            Await(api.SetPlayerDataAsync(new Dictionary<string, string> { [SaveKeys.Narrative] = NarrativeOf(player).ToText() })).Error);
        server.Options = server.Options with { EverybodyIsDeveloper = player.IsDeveloper };
        OnServer(id, call =>
        {
            call.Inventory.SetBalance("CN", player.Coins);
            call.Inventory.SetBalance("GM", player.Credits);
            call.Inventory.SetBalance("ST", player.Stars);
            call.Inventory.Grant(player.Items);
            Players.SetLastStreak(call, (int?)objects[SaveKeys.CoreData]["Streak"] ?? 0);
            foreach (var (taskId, task) in call.Content.Story.Tasks.Where(entry => entry.Value.Story == "MarenNarrative"))
                if ((task.Chapter, task.Place).CompareTo((player.Chapter, player.TasksDone)) < 0) StoryProgress.Start(call, taskId);
            if (player.IsDeveloper) Players.FlagAsDeveloper(call);
        });
        Network.Calls.Clear();
    }

    public override void Dispose()
    {
        base.Dispose();
        ServerConnection.Close();
        AppFolders.Use(null, null);
        if (folder != null) Directory.Delete(folder, recursive: true);
        (folder, Network) = (null, null!);
        GC.SuppressFinalize(this);
    }

    /// <summary>Call it first to prepare the device, its preferences or <see cref="Network"/> before the game starts.</summary>
    protected static void OpenServer()
    {
        if (Network != null) return;
        if (folder is null) AppFolders.Use(folder = Directory.CreateTempSubdirectory("player-").FullName, null);
        Clock.DateSource ??= static () => Now;
        ServerConnection.OpenOnDevice();
        ServerConnection.Transport = Network = new(ServerConnection.Transport);
    }

    static JObject CoreDataOf(Player player)
    {
        long now = new DateTimeOffset(Now).ToUnixTimeSeconds();
        var core = JObject.FromObject(new
        {
            SaveVersion = UserCoreData.SaveDataVersion,
            Match3Level = player.Level,
            ELevel = 1,
            Rep = player.Reputation,
            ChUnlk = player.Chapter,
            Lives = new { extraLives = 0, rechargeTimes = Enumerable.Range(1, player.MissingLives).Select(life => now + life * 25 * 60) },
        });
        if (player.Core != null) core.Merge(JObject.FromObject(player.Core));
        return core;
    }

    static JObject SecondaryDataOf(Player player) => JObject.FromObject(new UserSecondaryData
    {
        completedFTUE = player.LessonsLeft is { } left ? [.. Enum.GetValues<FTUESectionId>().Except(left)] : [],
        DailyReward = { LastRewardClaimedUTC = player.AwaitsDailyReward ? default : Now },
    });

    static JObject NarrativeOf(Player player)
    {
        var story = new Narrative();
        for (int chapter = 0; chapter < player.Chapter; chapter++) story.SetCompletedTasksForChapter(null, chapter, new string('1', 20));
        story.SetStoryChapter(player.Chapter);
        story.SetCompletedTasksForChapter(null, player.Chapter, new string('1', player.TasksDone));
        story.DefaultNarBranch.LastStoryChapter = player.Chapter;
        story.DefaultNarBranch.LastCompletedTasksStringThisChapter = story.CompletedTasksThisChapter;
        const Narrative.NarrativeMode Rooms = Narrative.NarrativeMode.CustomisationNarrative;
        string places = new('1', player.Furnished);
        story.SetCompletedTasksForChapter(Rooms, 0, places);
        story.GetNarrativeBranchSaveData(Rooms).LastCompletedTasksStringThisChapter = places;
        player.Story?.Invoke(story);
        return JObject.FromObject(story);
    }
}
