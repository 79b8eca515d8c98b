using Backend.Server;
using Backend.Transport;
using Larkspur.GameFramework;
using Newtonsoft.Json.Linq;
using Veyra.Core;
using Veyra.DailyGoals;
using Veyra.Match3;
using Veyra.StoryScenes;
using Veyra.Tests.Story;
using Veyra.UI;
using static Veyra.Server.Narrative;

namespace Veyra.Tests.WholeGame;

/// <summary>
/// Kills the game at each kind of call in turn, just before and just after the server processes it, then restarts it and plays on. Anything
/// lost or paid twice shows in the purse. To try every single call of whole chapters, name them: CUTS=0-5.
/// </summary>
public sealed class CutOffTests : SeasonPlayer
{
    /// <summary>After how many frames without progress the player counts as stuck.</summary>
    const int Patience = 6000;

    static readonly string[] readingCalls = ["Get", "List", "Login", "LoadCachedData", "WriteEvents", "HasClaimed"];

    /// <summary>Calls that the short stretch must include.</summary>
    static readonly string[] payments =
    [
        "StartTask", "PurchasePremiumChoice", "ClaimCourtCaseReward", "CompleteTask", "ClaimProgressionRewards", "CompleteMatch3Level",
        "ClaimRewards", "ClaimGoals", "AcceptGift",
    ];

    static readonly string? wholeChapters = Environment.GetEnvironmentVariable("CUTS");

    readonly HashSet<string> kills = [];
    Reader? reader;
    Stretch stretch = null!;
    bool isOver;

    /// <param name="Chapter">The stretch ends when this chapter begins.</param>
    /// <param name="Places">How many places are furnished by then, if the rank allows it.</param>
    public sealed record Stretch(Player From, int Chapter, int Places)
    {
        public override string ToString() => $"up to chapter {Chapter}";
    }

    /// <summary>What a player has at the end.</summary>
    sealed record Sums(int Coins, int Credits, int Stars, int Reputation, string Items, bool MissesHeart);

    /// <summary>After every level, so that the order of errands doesn't depend on how often the game was killed.</summary>
    protected override bool WantsHome => FSM_Match3.IsIn("Rewards");

    protected override bool WantsANight => false;

    static int PlacesDone => User.Narrative.GetCompletedTasksForChapter(0, NarrativeMode.CustomisationNarrative).Count(mark => mark == '1');

    public static IEnumerable<object[]> Stretches()
    {
        // Level 10 brings a present, paid by a separate call.
        if (wholeChapters is null) return [[new Stretch(At(chapter: 2, tasks: 1, places: 7) with { Stars = 7, Level = 10 }, 3, 8)]];
        int[] wanted = [.. wholeChapters.Split('-').Select(int.Parse)];
        return Enumerable.Range(wanted[0], wanted[^1] - wanted[0] + 1)
            .Select(chapter => new object[] { new Stretch(At(chapter, chapter == 0 ? 1 : 0, 8 * chapter), chapter + 1, 8 * chapter + 8) });
    }

    [Theory]
    [MemberData(nameof(Stretches))]
    public void Killing_the_game_at_any_server_call_does_not_change_what_the_player_ends_up_with(Stretch wanted)
    {
        stretch = wanted;
        var undisturbed = Play(static _ => false);
        Assert.Equal(undisturbed, Play(kills.Add));
        if (wholeChapters is null) Assert.All(payments, call => Assert.Contains(kills, kill => kill.StartsWith($"after {call} ")));
    }

    static Player At(int chapter, int tasks, int places) => new()
    {
        Level = 2 + 10 * chapter, Chapter = chapter, TasksDone = tasks, Credits = 3000, Coins = 9000, Reputation = 10 + 80 * chapter,
        Furnished = places, MissingLives = 2, Core = new { Lives = new { extraLives = 90 } },       // a kill within a level costs one
    };

    /// <summary>
    /// Every start is at the same noon, and whatever depends on chance, dates or the board pays nothing or a fixed amount.
    /// </summary>
    static void Steady(Action open)
    {
        Clock.DateSource = static () => FirstDay.AddSeconds(Clock.UnscaledTime);
        open();
        ChangeSettings(rules => rules["maxLevelCoins"] = 50, ServerContent.RulesFile);
        // Nobody accepts a friend's heart while their own are unlimited.
        ChangeSettings(gifts =>
        {
            foreach (var hearts in gifts.SelectTokens("$..[?(@ == 'infinite_lives_30_min')]").ToList()) hearts.Remove();
        }, "server/catalogue/gifts.json");
        ChangeSettings(settings =>
        {
            foreach (var live in settings["progressionEventSettings"]!["progressionEvents"]!) live["requiredLevel"] = int.MaxValue;
            var goals = settings["goalSettings"]!["generators"]!;
            foreach (var other in goals.Where(goal => (string?)goal["address"] != "goals/levels").ToList()) other.Remove();
        });
    }

    /// <param name="isKilled">Called with a description of each moment at which the game could be killed.</param>
    Sums Play(Func<string, bool> isKilled)
    {
        const string OneDone = """{"Goals": [{"Id": "match3_levels_3", "Amt": 0}], "GoalDate": "2026-03-04T00:00:00Z"}""";
        Steady(() => Store(stretch.From));
        OnServer("", call =>
            call.Sql.Run("INSERT INTO objects SELECT id, 'objects', 'Goals', @OneDone, 0, 0 FROM players", new { OneDone }));
        Start(isKilled);
        var (progress, idle) = ((0, 0, 0, 0), 0);
        for (isOver = false; !isOver; Step(3, LongestFrame))
        {
            if (Network.IsCutOff)
            {
                CloseGame();
                Start(isKilled);
            }
            if ((idle += 3) > Patience) Fail($"The player is stuck.{Troubles}");
            if (!GameFrameworkBootstrapper.FrameworkInitialised || GameFSM.FSM.IsInState("Loading")) continue;
            PlayOn();
            var reached = (NextLevel, TasksDone, PlacesDone, kills.Count);
            if (progress != reached) (progress, idle) = (reached, 0);
        }
        RefuseErrorsAndBrokenTexts();
        var (purse, items) = (User.Currency, User.Inventory!.Items.Select(item => $"{item.ItemId} {item.Count}").Order());
        var sums = new Sums(
            purse.Coins, purse.CoinTokens, purse.Stars, purse.Reputation, string.Join(", ", items), User.CoreData.Lives.CanRechargeLife());
        CloseGame();
        Server.ServerConnection.Close();
        foreach (string file in Directory.GetFiles(AppFolders.Data)) File.Delete(file);
        return sums;
    }

    void Start(Func<string, bool> isKilled)
    {
        ForgetErrand();
        reader = null;
        Steady(OpenServer);
        Network.CutsOff = (call, body, isDone) =>
            !readingCalls.Any(call.StartsWith) && isKilled($"{(isDone ? "after" : "before")} {call} {Describe(body)}");
        BeginToStartGame();
    }

    static string Describe(string body)
    {
        var args = Wire.Parse(body)["args"]!;
        string saved = string.Join(' ', ((args["objects"] ?? args["data"]) as JObject ?? []).Properties().Select(part => part.Name));
        if (!GameFrameworkBootstrapper.FrameworkInitialised) return $"{saved} at the start";
        string place = $"{saved} in {GameFSM.FSM.CurrentState?.Name}";
        return wholeChapters is null ? place : $"{place}, level {NextLevel}, {TasksDone} tasks, {PlacesDone} places";
    }

    void PlayOn()
    {
        if (reader is null && IsAtHome)
        {
            var controller = NarrativeController.Instance;
            reader = new SceneObject("Reader", controller.Object).AddComponent<Reader>();
            reader.Pays = true;
            controller.Initialise(controller.ActorDatabase, controller.EnvironmentsDatabase, controller.NarrativeItemsDatabase,
                controller.NarrativeEventsDatabase);
        }
        // After the finale, the last chapter's rewards wait behind the popup that says more is to come.
        if (Panels.PanelIsActive(UIPopupIds.PopupComingSoon)) Panels.GetPanel<UI_Popup_ComingSoon>().UI_OpenTasks();
        else if (!GameFSM.FSM.IsInState("Narrative")) Act();
        else foreach (var drawer in Panels.GetPanels<PNL_ChapterComplete>()) drawer.UI_GoOn();
    }

    protected override void ChooseErrand()
    {
        var story = User.Narrative.DefaultNarBranch;
        if (Chapter >= 2 && Service.Get<GoalService>().GetClaimableGoalsCount() > 0) Plan("UI_GoalsButtonClicked");
        else if (PlacesDone < stretch.Places && Tasks.GetNextCustomisationTask()?.CurrencyCost <= User.ReputationRank) Furnish();
        else if (CanGoOn && Chapter < stretch.Chapter || story.LastStoryChapter < story.StoryChapter) Plan("UI_OnClick");
        else if (Chapter < stretch.Chapter) Plan("UI_PlayButtonClicked");
        else if (User.CoreData.Lives.CanRechargeLife() && User.GiftedLives.TotalPendingGifts() > 0)
            Plan("UI_MailboxButtonClicked", "UI_AcceptGift");
        else isOver = true;
    }
}
