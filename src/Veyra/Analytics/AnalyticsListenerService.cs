using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.DailyGoals;
using Veyra.Events;
using Veyra.Match3;
using Veyra.Server;

namespace Veyra.Analytics;

/// <summary>Services that fire events for analytics while the game starts depend on this.</summary>
public interface IAnalyticsListenerService : IService;

/// <summary>
/// Writes what happens in the game to the analytics file, according to the tables below. A row names an event record and the line that it
/// becomes: the line contains the record's own fields, plus any that the row adds.
/// </summary>
[DependsOn(typeof(IAnalyticsInitService))]
public sealed partial class AnalyticsListenerService : IAnalyticsListenerService, IServiceStandard
{
    static User Player => ServerService.User;

    static VeyraServerSettings Settings => VeyraServerSettings.Settings;

    public void InitEssentials()
    {
        HearStartAndShell();
        HearLevels();
        HearStory();
        HearHome();
        HearStoreAndEvents();
        HearMoney();
    }

    public void InitFinal() { }

    static void HearStartAndShell()
    {
        On<RemoteAssetDownloadStartEvent>("gameLoadEvent", new { loadType = "DOWNLOAD_START" });
        On<RemoteAssetDownloadCompleteEvent>("gameLoadEvent", new { loadType = "DOWNLOAD_COMPLETE" });
        On<ServerInitStartEvent>("gameLoadEvent", new { loadType = "SERVER_LOGIN_START" });
        On<ServerInitCompleteEvent>("gameLoadEvent", new { loadType = "SERVER_LOGIN_COMPLETE" });
        On<StartLoadingTransitionEvent>("gameLoadEvent", e => new { loadType = $"{e.TransitionId}_START" });
        On<FinishLoadingTransitionEvent>("gameLoadEvent", e => new { loadType = $"{e.TransitionId}_COMPLETE", Device.MemoryMegabytes });
        On<GameStartupCompleteEvent>("gameLoadComplete", _ => new { splashLoadTime = Math.Round(Clock.UnscaledTime, 2) });
        Hear<LoginFailedEvent>(e =>
            Note("gameLoginFailEvent", new { loginFailAttempts = e.attemptCount, loginFailDuration = e.secondsSinceFirstAttempt }));
        On<SocialUserLoggedInEvent>("gameSocialLogin");
        On<PushNotificationOpenedEvent>("pushNotificationOpened");
        On<StartedFTUEEvent>("ftueEvent", new { ftueStatus = "STARTED" });
        On<CompletedFTUEEvent>("ftueEvent", new { ftueStatus = "COMPLETED" });
        On<PrimaryFTUESectionEvent>("primaryFtueFlow", e => new { ftueVariant = "b", sectionNumber = (int)e.SectionId });
        On<UIButtonClickedEvent>("uiButtonTap");
        On<UIButtonClickedExtraEvent>("uiButtonTap");
    }

    void HearLevels()
    {
        On<NewLevelStartedEvent>("match3Event", new { status = "START" });
        On<LevelCompleteEvent>("match3Event", e => e.CompleteState switch
        {
            Match3GameState.InProgress => new { status = "QUIT", result = "INPROGRESS" },
            Match3GameState.GameWon => new { status = "COMPLETE", result = "WON" },
            Match3GameState.GameLost => new { status = "COMPLETE", result = "LOST" },
            _ => new { status = "COMPLETE", result = "ERROR" },
        });
        Hear<LevelCompleteEvent>(e => Note("levelComplete", new { e.LevelIndex, e.CompleteState }));
        On<BoosterPurchasedEvent>("boosterPurchased");
        On<LivesRefilledEvent>("refillLives");
        Hear<LivesRefilledEvent>(_ =>
            EventManager.Fire(this, new LivesModifiedEvent { wasInvokedViaServer = true, reason = "Purchase to Refill" }));
        Hear<LivesModifiedEvent>(e => Note("lifeEvent", new
        {
            level = Player.CurrentMatch3Level,
            lives = Player.CoreData.Lives.CurrentLives,
            lifeMode = e.wasInvokedViaServer ? Source : Sink,
            lifeSource = e.reason,
        }));
    }

    static void HearStory()
    {
        Hear<TaskStartedEvent>(_ =>
        {
            if (!Player.Narrative.CompletedTasksThisChapter.Contains('1'))
                Note("chapterEvent", new { status = "START", chapterID = Chapter });
        });
        On<TaskStartedEvent>("taskEvent", e => new { status = e.Resumed ? "RESUME" : "START" });
        On<TaskCompletedEvent>("taskEvent", new { status = "COMPLETE" });
        On<TaskQuitEvent>("taskEvent", new { status = "QUIT" });
        Hear<TaskStartedEvent>(e => Note("storyEvent", new { status = "START", e.TaskId, chapterID = Chapter }));
        Hear<TaskCompletedEvent>(e => Note("storyEvent", new { status = "COMPLETE", e.TaskId, chapterID = e.ChapterId }));
        On<NarrativeSkippedEvent>("storyEvent", new { status = "SKIP" });
        On<CompletedNarrativeNodeEvent>("storyPaneTapContinue");
        On<MultiChoiceSelectedEvent>("narrativeMultiChoiceSelection");
        On<ChapterCompleteEvent>("chapterEvent", new { status = "COMPLETE" });
        On<ChapterGateUnlockedEvent>("chapterGateUnlocked", _ => new { chapterID = Chapter });
    }

    static void HearHome()
    {
        On<PlayerNameSavedEvent>("nameEntered");
        On<EnteredCustomisationEvent>("customisationEvent", new { status = "ENTER" });
        On<SelectedCustomisationSkinEvent>("customisationEvent", new { status = "SELECTSKIN" });
        On<CustomisationSavedEvent>("customisationEvent", new { status = "SAVED" });
        On<ExitCustomisationEvent>("customisationEvent", new { status = "EXIT" });
        On<HubWorld.EnvironmentItemConfirmed>("customisationEvent", new { status = "DECORATED" });
        On<PurchasedCustomisationSkinEvent>("purchasedCustomisationSkinEvent");
        On<ReputationRankUpEvent>("repRankUp");
        On<DailyRewardClaimedEvent>("dailyLogInRewardRedeemed");
        Hear<GoalCompletedEvent>(e =>
        {
            if (Service.Get<GoalService>().GetGoal(e.GoalId) is { GoalGenerator: not null } goal)
                Note("goalEvent", new { type = "GOAL_ACHIEVED", goalPoints = Player.Goals.Points }, GoalService.Describe(goal));
        });
        On<GoalRewardUnlockedEvent>("goalEvent", _ => new { type = "GOALS_REWARD_REACHED", goalPoints = Player.Goals.Points });
        Hear<GoalsClaimedEvent>(e => Array.ForEach(e.ClaimedGoals, goal => Note("goalEvent", new { type = "GOAL_CLAIMED" }, goal)));
        On<EnteredMailboxEvent>("mailboxEvent", new { status = "ENTER" });
        On<MailboxItemClaimedEvent>("mailboxEvent", new { status = "CLAIMED" });
        On<ExitMailboxEvent>("mailboxEvent", new { status = "EXIT" });
        On<GiftedLifeSentEvent>("giftEvent", new { giftStatus = "SENT" });
        On<GiftedLifeRequestedEvent>("giftEvent", new { giftStatus = "REQUESTED" });
        On<GiftedLifeAcceptedEvent>("giftEvent", new { giftStatus = "ACCEPTED" });
        On<SocialInviteEvent>("gameSocialInvite");
    }

    static void HearStoreAndEvents()
    {
        On<NavigatedToStoreEvent>("storeNavigation");
        string? storeNavigationSource = null;
        Hear<NavigatedToStoreEvent>(e => storeNavigationSource = e.SourceScreen);
        Hear<StoreMenuClosedEvent>(_ => storeNavigationSource = null);
        On<BackendItemIAPPurchasedEvent>("storePurchase", _ => new { storeNavigationSource });
        On<StoreMenuOpenedEvent>("storeEvent", new { storePageId = "layoutB_landing" });
        On<StoreDailyRewardClaimedEvent>("storeDailyRewardClaimed");
        Hear<PromoCodeRedeemedEvent>(e => Note("promoCodeRedeemed", e with { ItemId = e.ItemId ?? "<NONE>" }));
        On<AdOpenedEvent>("adEvent", new { status = "OPENED" });
        On<AdFinishedEvent>("adEvent", e => new { status = e.Successful ? "REWARD_SUCCEEDED" : "REWARD_FAILED" });
        On<AdFinishedEvent>("adView", _ => new { chapterID = Chapter, level = Player.CurrentMatch3Level });
        On<ProgressionEventStarted>("progressionEvent", new { type = nameof(ProgressionEventStarted) });
        On<ProgressionEventOpened>("progressionEvent", new { type = nameof(ProgressionEventOpened) });
        On<ProgressionEventClaimedRewards>("progressionEvent", new { type = nameof(ProgressionEventClaimedRewards) });
        On<ProgressionEventEnded>("progressionEvent", new { type = nameof(ProgressionEventEnded) });
        On<SeasonPassPremiumPurchased>("progressionEvent", new { type = nameof(SeasonPassPremiumPurchased) });
    }

    static int Chapter => Player.Narrative.CurrentNarBranch.StoryChapter;

    static void On<TEvent>(string name, object? added = null) where TEvent : struct => Hear<TEvent>(record => Note(name, added, record));

    static void On<TEvent>(string name, Func<TEvent, object> added) where TEvent : struct =>
        Hear<TEvent>(record => Note(name, added(record), record));

    /// <summary>
    /// An exception here would reach whoever fired the event, perhaps in the middle of a purchase. No line is worth that.
    /// </summary>
    static void Hear<TEvent>(Action<TEvent> listener) where TEvent : struct => EventManager.Listen<TEvent>((_, record) =>
    {
        try { listener(record); }
        catch (Exception error) { EngineLog.Warning($"Analytics couldn't note {typeof(TEvent).Name}: {error.Message}"); }
    });

    static void Note(string name, params object?[] fields) => AnalyticsManager.LogEvent(name, fields);
}
