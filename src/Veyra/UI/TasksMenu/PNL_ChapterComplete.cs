using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Widgets;
using Veyra.Core;
using Veyra.Events;
using Veyra.Progression;
using Veyra.Server;
using Veyra.StoryScenes;
using Veyra.TaskSystem;

namespace Veyra.UI;

/// <summary>
/// The filing drawer that rewards come out of: first money and boosters, then clothes. Opened by the task menu, it claims what the
/// player has earned. The one called "TaskCompletedRewards" can also show given rewards, and then claims nothing.
/// </summary>
public sealed class PNL_ChapterComplete : UIPanel_Validated
{
    const int PrologueTitle = -456173178, ChapterTitle = 1222265800;

    /// <summary>Up to this level, rewards lead home, where the next level waits.</summary>
    const int LastLevelThatLeadsHome = 6;

    const float SecondsAfterFlight = 0.3f, SecondsWithoutRewards = 1.8f;

    [Authored] CardFan rewardContainer = null!;
    [Authored] SceneObject currencyRewardTemplate = null!, boosterRewardTemplate = null!, styleRewardTemplate = null!;
    [Authored] Button claimButton = null!, continueButton = null!;
    [Authored] UILocLabelBase chapterCompleteText = null!, chapterNumber = null!, chapterName = null!;

    readonly Dictionary<string, FlyoutParticles> flights = [];
    CancellationTokenSource showing = new();

    /// <summary>The rewards to show; null to claim them instead.</summary>
    List<Reward>? givenRewards;

    static ProgressionSystemService Progression => Service.Get<ProgressionSystemService>();

    /// <summary>Escape presses whichever button is available.</summary>
    public void UI_GoOn()
    {
        if (claimButton.IsInteractable) claimButton.Click();
        else if (continueButton.IsInteractable) continueButton.Click();
    }

    protected override void OnInit_Validated()
    {
        if (PanelId == UIPanelIds.TaskCompletedRewards) EventManager.Listen<ShowRewards>(ShowMatch3ProgressionRewards, this);
    }

    protected override void OnTurnOn()
    {
        showing.Cancel();       // it may be shown again while it is open
        showing = new();
        RunChapterCompleteSequence(givenRewards, showing.Token).Forget();
        givenRewards = null;
    }

    protected override void OnTurnOff() => showing.Cancel();

    void ShowMatch3ProgressionRewards(object sender, ShowRewards shown)
    {
        givenRewards = [.. shown.rewards];
        UIPanelService.Show(PanelId);
    }

    async Task RunChapterCompleteSequence(List<Reward>? given, CancellationToken cancel)
    {
        ClearRewardsContainer();
        claimButton.Object.SetActive(false);
        continueButton.Object.SetActive(false);
        ShowTitle();
        using var money = new MoneyOnItsWay();
        try
        {
            var rewards = given ?? await Claim();
            await Wait.While(() => IsAnimating || Service.Get<ILoadingTransitionService>().IsCovering, cancel);
            bool hasGifts = await ShowCurrencyRewards(rewards, money, cancel), hasStyles = await ShowItemRewards(rewards, cancel);
            if (!hasGifts && !hasStyles) await Wait.Seconds(SecondsWithoutRewards, cancel);
        }
        catch (OperationCanceledException) when (cancel.IsCancellationRequested) { }
        catch (Exception error) { EngineLog.Exception(error, this); }

        if (cancel.IsCancellationRequested) return;
        UI_ClosePopup_Cancel();
        await GoOn();
    }

    /// <summary>A chapter has its name on the drawer; everything else is filed under extras.</summary>
    void ShowTitle()
    {
        bool isChapter = PanelId == UIPanelIds.ChapterComplete, isEarly = PlayerStory.MainChapter < 2;
        int finished = PlayerStory.Branch.StoryChapter - 1;
        var chapter = isChapter ? Service.Get<TaskSystemService>().GetChapterNode(finished) : null;
        bool isSeason = PlayerStory.Narrative.OnDefaultBranch && Service.Get<TaskSystemService>().GetChapterNode(finished + 1) is null;
        chapterCompleteText.Set(!isChapter ? LocID.HashOf("Tasks_Rewards")
            : isSeason ? LocID.HashOf("Tasks_SeasonWon")
            : isEarly ? PrologueTitle
            : ChapterTitle);
        chapterNumber.Set(chapter is null ? new LocStruct("Tasks_FiledUnder") : PNL_TaskSelection.NameOfChapter(finished));
        chapterName.Set(chapter?.chapterTitleTextLocId ?? LocID.HashOf("Tasks_Extras"));
        if (isEarly) EventManager.Fire(this, new PrimaryFTUESectionEvent(PrimaryFTUESectionId.b_PrologueRewardsShown));
    }

    /// <returns>What was paid, and the styles now on sale.</returns>
    static async Task<List<Reward>> Claim()
    {
        Progression.GetNewlyAcquiredRewardsAndUnlocks(out var rewards, out var unlocks);
        Service.Get<ITaskSystemService>().ChapterStatus = StatusOfChapter.InProgress;
        await Progression.ClaimRewards();
        return [.. rewards, .. unlocks];
    }

    /// <returns>Whether there was anything to show.</returns>
    async Task<bool> ShowCurrencyRewards(List<Reward> all, MoneyOnItsWay money, CancellationToken cancel)
    {
        List<Reward> rewards = [.. GetCurrencyRewards(all, RewardType.Currency), .. GetCurrencyRewards(all, RewardType.Item)];
        if (rewards.Count == 0) return false;
        PNL_Currency.Borrow(this, new() { Coins = true, CoinTokens = true });
        var cards = rewards.ToDictionary(reward => reward,
            reward => CreateRewardEntry(reward.Type == RewardType.Currency ? currencyRewardTemplate : boosterRewardTemplate, reward));
        await rewardContainer.Deal(cancel);
        await WaitForContinueButton(claimButton, cancel);
        foreach (var card in cards.Values) _ = card.Transform.TweenScale(0, 0.25f).WithDelay(0.45f).WithEase(Ease.InBack);
        await Task.WhenAll(rewards.Where(reward => reward.Id is Currency.CoinsCode or Currency.CoinTokensCode)
            .Select(reward => ShowCurrencyFlyoutParticles(money, reward, cards[reward].Transform, cancel))
            .Append(Wait.Seconds(0.7f, cancel).AsTask()));
        await Wait.Seconds(SecondsAfterFlight, cancel);
        ClearRewardsContainer();
        return true;
    }

    /// <inheritdoc cref="ShowCurrencyRewards"/>
    async Task<bool> ShowItemRewards(List<Reward> all, CancellationToken cancel)
    {
        var styles = GetItemRewards(all);
        if (styles.Count == 0) return false;
        chapterCompleteText.Set(new LocID("Tasks_NewClothes"));
        foreach (var style in styles) CreateRewardEntry(styleRewardTemplate, style);
        await rewardContainer.Deal(cancel);
        await WaitForContinueButton(continueButton, cancel);
        return true;
    }

    /// <summary>One for each card, with the total amount.</summary>
    static IEnumerable<Reward> GetCurrencyRewards(List<Reward> all, RewardType type) =>
        all.Where(reward => reward.Type == type && !Progression.IsRewardHidden(reward)).Combined().Where(reward => reward.Amount > 0);

    static List<Reward> GetItemRewards(List<Reward> all) =>
        all.FindAll(reward => reward.Type == RewardType.CharacterStyle && PlayerFigure.CanWear(reward));

    RewardCard_Base CreateRewardEntry(SceneObject template, Reward reward)
    {
        var card = template.Instantiate(rewardContainer.Object).GetComponent<RewardCard_Base>()!;
        card.Initialise();
        card.SetData(reward);
        return card;
    }

    void ClearRewardsContainer()
    {
        foreach (var card in rewardContainer.Transform.Children.ToArray()) Destroy(card.Object);
    }

    static async Task WaitForContinueButton(Button button, CancellationToken cancel)
    {
        button.Object.SetActive(true);
        button.Transform.LocalScale = new(0.6f);
        _ = button.Transform.TweenScale(1, 0.25f).WithEase(Ease.OutBack);
        await button.WaitClick(cancel);
        cancel.ThrowIfCancellationRequested();
        button.Object.SetActive(false);
    }

    Task ShowCurrencyFlyoutParticles(MoneyOnItsWay money, Reward reward, Transform card, CancellationToken cancel)
    {
        if (!flights.TryGetValue(reward.Id, out var flight))
            flights[reward.Id] = flight = new() { Size = 0.8f, FlyTime = 0.8f, EmitRate = 1, EmitCooldown = 0.02f, RandomRotation = 25 };
        flight.SetSprite(Service.Get<UIIconService>().GetCurrencyIcon(reward.Id));
        (flight.Parent, flight.StartTarget) = (Transform, card);
        var flying = MoneyFlight.Fly(money, flight, reward.Id, reward.Amount, cancel);
        flight.OnParticlesDestroyed += (_, _) => EventManager.Fire("CurrencyFlyOut", this);
        return flying;
    }

    static Task GoOn()
    {
        var game = GameFSM.FSM;
        bool isTaughtToDecorate = PlayerStory.IsSwitchedOn("decoration_ftue_order")
            && PlayerStory.Narrative.CompletedTasksThisChapter == "1";
        bool leadsHome = !isTaughtToDecorate && PlayerStory.User.CoreData.Match3Level <= LastLevelThatLeadsHome;
        if (game.IsInState(FSM_Narrative.StateName) || game.IsInState("HubWorld")) return Task.CompletedTask;
        if (leadsHome) return game.ChangeStateAsync("HubWorld");
        bool showsRewards = game.IsInState(FSM_TaskMenu.StateName) && !FSM_TaskMenu.FSM.IsInState(FSM_TaskMenu.TasksList);
        return showsRewards ? FSM_TaskMenu.FSM.ChangeStateAsync(FSM_TaskMenu.TasksList) : Task.CompletedTask;
    }
}
