using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.Events;
using Veyra.LiveEvents;
using Veyra.Scripts;
using Veyra.Server;
using Veyra.Services;
using Veyra.Store;

namespace Veyra.UI;

// What greets the player on each return to the main menu, one thing at a time. Each has its own check against showing twice.
public static partial class FSM_HubWorld
{
    /// <summary>One return to the main menu. It stops as soon as the player has moved on.</summary>
    sealed class Arrival
    {
        static Arrival? latest;

        public Arrival() => latest = this;

        public bool ShowedDailyRewards { get; set; }

        /// <exception cref="OperationCanceledException">The player has left the main menu, or is about to.</exception>
        public void Check()
        {
            if (latest != this || !InMainMenu || PNL_Hub.IsChangingState) throw new OperationCanceledException();
        }

        public async Task Then(Func<Task> step)
        {
            Check();
            await step();
        }

        public Task Show(PanelID popup) => Then(() => Panels.GetPanel(popup).ShowPopupAsync());

        /// <summary>Waits until the player has closed a popup that was opened elsewhere.</summary>
        public Task WaitClosed(PanelID popup) => Then(() => Wait.While(() => IsOpen(popup)).AsTask());

        /// <returns>Whether the scripts let the greeting go on.</returns>
        public bool Passes(EmbeddedScriptSignpost signpost)
        {
            Check();
            return EmbeddedScriptService.TriggerSignpost(signpost) != EmbeddedScriptResponse.PreventFurtherExecution;
        }
    }

    static IFTUEService Tutorial => Service.Get<IFTUEService>();

    /// <summary>Checks without creating a panel that hasn't been needed yet.</summary>
    internal static bool IsOpen(PanelID panel) => Panels.ActivePanels.Contains(panel);

    static async Task State_MainMenu_OnEnter()
    {
        ServerService.User.Narrative.NarrativeDialogueMode = Narrative.DefaultNarrativeMode;
        PNL_Hub.IsChangingState = false;
        try { await Greet(new Arrival()); }
        catch (OperationCanceledException) { }
    }

    static async Task Greet(Arrival arrival)
    {
        if (!arrival.Passes(EmbeddedScriptSignpost.OnEnterHubWorldStart)) return;
        await LoadHubWorldEnvironment();
        arrival.Check();
        Panels.ShowOnly(UIPanelTags.HubWorld);
        PNL_Currency.ShowAllCurrencies();
        PNL_Currency.SetSettingsButtonVisibility(true);
        NameTheNameless();
        var fees = PNL_Hub.HubInstance.ShowFees();
        await Wait.NextFrame();     // gives home one frame before anything opens over it
        await Wait.While(() => Transitions.IsCovering);
        if (ServerService.User.Notifications.MigrationData != null) await arrival.Show(UIPopupIds.UpdateCompensation);
        await arrival.Then(() => Task.WhenAll(fees, PNL_PlayerInfoCard.PlayRewardsAnimation()));

        if (!arrival.Passes(EmbeddedScriptSignpost.OnEnterHubWorldLoaded)) return;
        await arrival.WaitClosed(UIPopupIds.ReviewPrewarmer);
        if (IntroducesHubAgain) Tutorial.RunFTUE(FTUESectionId.HubWorldIntroduction, true, true, false).Forget();
        if (!Tutorial.FTUEActive) await ShowHubWorldPopups(arrival);

        arrival.Check();
        EventManager.Fire(FSM, new HubWorld.EnteredHubworld());
        arrival.Passes(EmbeddedScriptSignpost.OnEnterHubWorldComplete);
    }

    /// <summary>Only in the lesson order that teaches decorating early.</summary>
    static bool IntroducesHubAgain => ServerService.User.CurrentMatch3Level == 4
        && Service.Get<IRemoteConfigService>().RemoteConfigValueEquals("decoration_ftue_order", true, false)
        && Tutorial.HasCompletedFTUE(FTUESectionId.Match3ToTaskMenu);

    static void NameTheNameless()
    {
        UserCoreData player = ServerService.User.CoreData, anybody = new();
        if (!string.IsNullOrEmpty(player.FirstName) && !string.IsNullOrEmpty(player.LastName)) return;
        (player.FirstName, player.LastName) = (anybody.FirstName, anybody.LastName);
    }

    static async Task LoadHubWorldEnvironment()
    {
        Rooms.ResetCameraPosition(immediate: true);
        if (Rooms.HubWorldEnvironmentLoaded()) Rooms.ShowHubWorldEnvironmentAsync().Forget();
        else if (Transitions.IsCovering) await Rooms.ShowHubWorldEnvironmentAsync();
        else await Transitions.ShowLoadingTransition(() => Rooms.ShowHubWorldEnvironmentAsync(), LoadingTransitionId.Other);
    }

    static async Task ShowHubWorldPopups(Arrival arrival)
    {
        var queue = Service.Get<PopupQueueService>();
        if (NewUpdateService.ShouldShowNewUpdatePopup) await arrival.Then(NewUpdateService.ShowNewUpdatePopup);
        if (Service.Get<PreWarmerService>().ShouldShowPreWarmer && queue.PopupsEnabled) await arrival.Show(UIPopupIds.Prewarmer);
        arrival.Check();
        if (IsDailyRewardDue())
        {
            await arrival.Show(UIPanelIds.DailyRewards);
            arrival.ShowedDailyRewards = true;
        }
        await arrival.Then(queue.CheckForQueuedPopup);
        await arrival.WaitClosed(UIPopupIds.PopupPurchaseSuccessful);
        await ShowCompetitionEvent(arrival);
        await arrival.WaitClosed(UIPopupIds.PopupPurchaseSuccessful);
        if (FeatureToggles.ProgressionEventsEnabled && queue.PopupsEnabled) await ShowProgressionEvents(arrival);
    }

    static bool IsDailyRewardDue()
    {
        var (player, settings) = (ServerService.User, VeyraServerSettings.Settings.DailyRewardSettings);
        return player.CurrentMainStoryChapter >= settings.RewardsAvailableAtChapter
            && player.CurrentMatch3Level >= settings.RewardsAvailableAtLevel
            && Service.Get<DailyRewardsService>().HasClaimableDailyReward();
    }

    static async Task ShowCompetitionEvent(Arrival arrival)
    {
        var endless = Service.Get<EndlessModeService>();
        if (endless.IsInCompetition)
        {
            if (endless.IsEventOver) await arrival.Show(UIPopupIds.CompetitionEventEnded);
            else endless.RefreshLeaderboardQuietly();       // the play button shows the player's place
        }
        else if (endless.EndlessModeUnlocked)
        {
            await arrival.Then(endless.InitializeCompetitionMode);
            if (endless.IsInCompetition) await arrival.Show(UIPopupIds.CompetitionEventIntro);
        }
    }

    /// <summary>Clears everything built for the previous player, behind a loading screen.</summary>
    static async Task State_SwitchUserAccount_OnEnter()
    {
        await Transitions.StartTransition(LoadingTransitionId.LogInNewUser);
        try
        {
            Rooms.ClearAllEnvironments();
            Service.Get<CharacterPoolService>().ClearPool();
            Panels.Hide(UIPanelIds.HubWorldMenu);
            await Rooms.ShowHubWorldEnvironmentAsync();
            await Wait.While(() => IsOpen(UIPanelIds.HubWorldMenu));
        }
        finally
        {
            FSM.ChangeState("MainMenu");
            Transitions.AllowTransitionFadeOut();
        }
    }
}
