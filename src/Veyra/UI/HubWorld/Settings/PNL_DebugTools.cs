using System.Globalization;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Larkspur.Versioning;
using Newtonsoft.Json.Linq;
using Veyra.Core;
using Veyra.Events;
using Veyra.LiveEvents;
using Veyra.Progression;
using Veyra.Server;
using Veyra.TaskSystem;

namespace Veyra.UI;

public static class DebugTools
{
    /// <summary>If the server's settings enable the tools, a developer or a debug build is enough; otherwise it takes both.</summary>
    public static bool AreAllowed => VeyraServerSettings.Settings.DebugToolsEnabled
        ? CurrentBundleVersion.IsDebugBuild || ServerService.User.IsDevUser
        : CurrentBundleVersion.IsDebugBuild && ServerService.User.IsDevUser;
}

/// <summary>Destroys its object for players who may not use the debug tools.</summary>
public sealed class OnlyWithDebugTools : Component
{
    protected override void OnEnable()
    {
        if (!ServerService.UserLoggedIn || !DebugTools.AreAllowed) Destroy(Object);
    }
}

/// <summary>Lets developers change the clock and the player's record. The server accepts this from nobody else.</summary>
public sealed class PNL_DebugTools : UIPanel_Validated
{
    const string BoosterAnimsKey = "PregameBoosterAnims";

    static readonly string[] unlimitedBoosters =
        ["booster_rainbowBlaster_60_min", "booster_bomb_60_min", "booster_rockets_60_min", "booster_homing_60_min"];

    [Authored] InputField match3LevelInput = null!, fakeTimeHoursInput = null!;
    [Authored] Label fakeTimeHoursTime = null!, endlessLevel = null!;
    [Authored] Dropdown popupDropdown = null!;

    readonly PressGuard guard = new();

    static User Player => ServerService.User;
    static ProgressionEventService Events => Service.Get<ProgressionEventService>();

    /// <summary>Hours, or a number with "h", "d" or "w" after it.</summary>
    /// <exception cref="FormatException">It is neither.</exception>
    public static int ParseHours(string text)
    {
        int factor = char.ToLowerInvariant(text.LastOrDefault()) switch { 'd' => 24, 'h' => 1, 'w' => 168, _ => 0 };
        return factor == 0
            ? int.Parse(text, CultureInfo.InvariantCulture)
            : checked(int.Parse(text[..^1], CultureInfo.InvariantCulture) * factor);
    }

    public void UI_DebugSetFakeHours()
    {
        BackendServerAdapter.FakeTimeHours = ParseHours(fakeTimeHoursInput.Value);
        ShowTime();
    }

    public void UI_SetMatch3Level() => Work(() =>
    {
        Player.CoreData.Match3Level = int.Parse(match3LevelInput.Value, CultureInfo.InvariantCulture);
        return Player.SaveCoreDataAsync("Debug set match-3 level");
    });

    public void UI_MigrateDataV2() => Work(async () =>
    {
        Player.CoreData.SaveVersion = 2;
        await Player.SaveCoreDataAsync("Debug Migrate");
        await Player.RunGenericUpdateServerScript("Entity-MigrateDataV2", new() { ["storyChapter"] = Player.CurrentMainStoryChapter });
    });

    public void UI_ClearCurrencies() => Work(async () =>
    {
        foreach (string code in new[] { Currency.CoinTokensCode, Currency.StarsCode, Currency.CoinsCode })
            if (Player.Currency.GetCurrencyAmount(code) is > 0 and int all) await Player.Debug_RemoveVirtualCurrencyAsync(code, all);
    });

    public void UI_NextDailyReward() => Work(async () =>
    {
        Player.SecondaryData.DailyReward.LastRewardClaimedUTC = ServerService.ServerTimeUTCNow.AddDays(-1).AddMinutes(-10);
        Player.DevData.DisableDailyRewardTimer = true;
        await Player.SaveCoreDataAsync("Debug Show Daily Reward");
        await Player.SaveDevData();
    });

    public void UI_TogglePregameBoosterAnims()
    {
        SaveData.SetBool(BoosterAnimsKey, !SaveData.GetBool(BoosterAnimsKey, true));
        EngineLog.Info("Pregame booster anims enabled is now: " + SaveData.GetBool(BoosterAnimsKey));
    }

    public void UI_StartProgressionChestEvent() => Work(async () =>
    {
        Player.CoreData.ProgressionEventLevelPoints = 0;
        await Player.SaveSpecificObjectData(SaveKeys.CoreData, "Debug set progression event points");
        await Events.DebugStartProgressionEvent();
    });

    public void UI_StartCascadeEvent() => Work(Events.DebugStartCascadeEvent);

    public void UI_StartSeasonPassEvent() => Work(Events.DebugStartSeasonPass);

    public void UI_ClearProgressionEventCooldown() => Work(async () =>
    {
        foreach (var chest in Events.ProgressionChestDatas.Values)
            chest.ProgressionEventCooldownTime = ServerService.ServerTimeUTCNow.AddYears(-1);
        await ServerService.Server.UserData.SaveAsync("ProgressionChests", JObject.FromObject(Events.ProgressionEventChestData),
            UserDataStorageType.LargeAndModerate, "Debug clear progression event cooldown");
        EventManager.Fire(this, new UserDataUpdatedEvent());
    });

    public void UI_RevokeAllUnlimitedBoosters() => Work(async () =>
    {
        foreach (string booster in unlimitedBoosters) await Player.RevokeAllOfItemAsync(booster);
    });

    /// <param name="choice">The first is only the list's caption.</param>
    public void UI_DebugPanelSelected(int choice)
    {
        if (choice == 0) return;
        PanelID chosen = popupDropdown.Options[choice];
        popupDropdown.SetWithoutNotify(0);
        UI_ClosePopup_Confirm();
        UIPanelService.Hide(UIPanelIds.Settings);
        UIPanelService.Show(chosen);
    }

    internal void Work(Func<Task> work) => guard.Run(() => AsyncCall.Try(Start(work), rethrowException: false));

    protected override void OnTurnOn()
    {
        match3LevelInput.Value = $"{Player.CoreData.Match3Level}";
        endlessLevel.Text = $"Endless level {Player.CoreData.EndlessMatch3Level}";
        fakeTimeHoursInput.Value = $"{BackendServerAdapter.FakeTimeHours}";
        popupDropdown.SetWithoutNotify(0);
        ShowTime();
    }

    /// <summary>So that a mistyped number is reported like any other failure.</summary>
    static async Task Start(Func<Task> work) => await work();

    void ShowTime() => fakeTimeHoursTime.Text = ServerService.ServerTimeUTCNow.ToString(CultureInfo.InvariantCulture);
}

/// <summary>Lets developers jump about in the story.</summary>
public sealed class UI_DebugSetChapter : Component
{
    const int TasksMarked = 20;

    [Authored] InputField chapterEntryInput = null!;
    [Authored] PNL_DebugTools tools = null!;

    static User Player => ServerService.User;
    static TaskSystemService Tasks => Service.Get<TaskSystemService>();

    public void UI_SetChapter() => tools.Work(async () =>
    {
        int chapter = Math.Clamp(int.Parse(chapterEntryInput.Value, CultureInfo.InvariantCulture), 0,
            Tasks.TaskSystemOverviewNode.GetTotalChapters());
        var story = Player.Narrative;
        story.SetStoryChapter(chapter);
        if (story.CurrentNarBranch is var branch && branch.LastStoryChapter >= chapter)
            (branch.LastStoryChapter, branch.LastCompletedTasksStringThisChapter) = (chapter, "");
        for (int each = 0; each <= VeyraServerSettings.Settings.MaxChapter; each++)
            story.SetCompletedTasksForChapter(null, each, each < chapter ? new string('1', TasksMarked) : "");
        Player.StartedNarrativeTasks.DebugClearStartedTasks();
        Player.CoreData.UnlockedStoryChapter = chapter;
        await Player.SaveSpecificTitleDataKeys([SaveKeys.StartedNarrativeTasks], "Debug Set Chapter");
        await Player.SaveNarrativeDataAsync("Debug change chapter");
        await Player.SaveCoreDataAsync("Debug change chapter");
        Tasks.ChapterStatus = StatusOfChapter.InProgress;
        EventManager.Fire(this, new ChapterChangedEvent());
    });

    public void UI_SkipTask() => tools.Work(async () =>
    {
        int chapter = Player.CurrentMainStoryChapter;
        if (Tasks.GetAvailableTasksForChapter(chapter, filterExpired: true, Narrative.DefaultNarrativeMode) is not [var task, ..]) return;
        Player.Narrative.SetChapterTaskCompleted(Narrative.DefaultNarrativeMode, chapter, task.ChapterNode!.GetTaskIndex(task), true);
        await Service.Get<ProgressionSystemService>().ClaimRewards();
    });

    protected override void OnEnable()
    {
        if (ServerService.UserLoggedIn) chapterEntryInput.Value = $"{Player.Narrative.CurrentNarBranch.StoryChapter}";
    }
}

/// <summary>Shows the name of the next task in the label on its object.</summary>
public sealed class UI_DebugTaskName : Component
{
    protected override void Update() =>
        GetComponent<Label>()!.Text = Service.TryGet<TaskSystemService>()?.NextTask?.AnalyticsIdentifier ?? "<No Next Task>";
}
