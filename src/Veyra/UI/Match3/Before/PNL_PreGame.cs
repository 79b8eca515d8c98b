using System.Globalization;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Core;
using Veyra.Events;
using Veyra.LiveEvents;
using Veyra.Match3;
using static Veyra.Core.PrimaryFTUESectionId;
using static Veyra.Match3.LevelServices;

namespace Veyra.UI;

/// <summary>The case file before each try: the level's goals, the winning streak, boosters to take along, and running events.</summary>
public sealed class PNL_PreGame : PNL_BaseMatch3Panel
{
    /// <summary>Where the first rank is introduced late, leaving this level opens the task menu.</summary>
    const int OpenTaskMenuLevel = 6;

    const string ScreenName = "pregameScreen";

    static readonly LocID levelText = "#-548143758", endlessLevelText = "#-853177844";
    static readonly LocID bothBonusText = "#1690714256", gemBonusText = "#-177485597", passBonusText = "#-176521441";

    [Authored] List<PreGameBoosterButton> boosterButtons = [];
    [Authored] UIGoalList goalList = null!;
    [Authored] UILocLabelBase levelLabel = null!, playButtonText = null!;
    [Authored] SceneObject closeButton = null!, ftueArrow = null!;

    /// <summary>Ends above the streak card, or fills its space too if that is hidden.</summary>
    [Authored] RectTransform goalSheet = null!;
    [Authored] float goalSheetHeight, goalSheetHeightAlone;
    [Authored] StreakCard fashionBoostContainer = null!;

    /// <summary>How many times a hard level counts in running events.</summary>
    [Authored] Label multiplierTag = null!;
    [Authored] Tooltip infoPopupBonus = null!, infoPopupFashionBoost = null!;
    [Authored] UILocLabelBase infoPopupBodyTxt = null!;

    /// <summary>The gem that the running event collects.</summary>
    [Authored] Image infoPopupGemImage = null!;

    [Authored] EventStrip progressionEventContainer = null!, cascadeEventContainer = null!;
    [Authored] SceneObject seasonPassContainer = null!;
    [Authored] UILocLabelBase seasonPassPoints = null!;

    /// <summary>"Level 3", or "Endless 3" once the endless levels have begun.</summary>
    internal static LocStruct NameLevel(int number) =>
        new(IsEndless ? endlessLevelText : levelText, [number.ToString(CultureInfo.InvariantCulture)]);

    public void UI_StartLevel()
    {
        if (!FSM_Match3.IsIn("PreGame")) return;
        if (!Player.CoreData.Lives.HasLives)
        {
            FSM_Match3.GoHome().Forget();
            return;
        }
        int level = StoryLevel;
        FireFunnelStep(level switch { 1 => b_StartMatch3LevelOne, 2 => b_StartMatch3LevelTwo, 3 => b_StartMatch3LevelThree, _ => null });
        FSM_Match3.FSM.ChangeState("PlayLevel");
    }

    public void UI_ExitLevel() => ExitLevelChangeGameStatesAsync().Forget();

    public void UI_FashionBoostInfo()
    {
        if (FSM_Match3.IsIn("PreGame")) FSM_Match3.FSM.ChangeState("FashionBoostInfo");
    }

    /// <summary>Explains briefly what the streak brings.</summary>
    public void UI_CntrFashionBoost() => infoPopupFashionBoost.Show();

    public void UI_CascadeTag() => infoPopupBonus.Show();

    public void UI_ShowEndlessLeaderboard() => Panels.GetPanel(UIPopupIds.CompetitionEvent).ShowPopupOnTop();

    public void UI_OpenProgressionEvent() => OpenEvent(ProgressionEventService.Progression, "eventProgressButton");

    public void UI_OpenCascadeEvent() => OpenEvent(ProgressionEventService.Cascade, "eventCascadeButton");

    public void UI_OpenSeasonPassEvent() => OpenEvent(ProgressionEventService.SeasonPass, "eventSeasonPassButton");

    public void UI_Back() => FSM_Match3.GoBack();

    public void BindBoosterButtons()
    {
        foreach (var button in boosterButtons) button.Bind();
    }

    protected override void OnInit_Validated() => EventManager.Listen<UserDataUpdatedEvent>(() =>
    {
        if (!FSM_Match3.IsIn("PreGame")) return;
        BindBoosterButtons();
        RefreshEvents();
    }, this);

    protected override void OnTurnOn()
    {
        base.OnTurnOn();
        levelLabel.Set(NameLevel(LevelNumber));
        playButtonText.Set(new LocID(LevelNumber == PNL_BaseM3LoseProgressPanel.LastLevelLostThisSession ? "Retry" : "Play"));
        goalList.BindGoals(false);
        BindBoosterButtons();
        BindFashionBoost();
        BindEventBonus();
        RefreshEvents();
        PNL_Currency.ToggleVisibleCurrencies(new() { CoinTokens = true, Lives = true, Medals = IsEndless, PlusIconsShowing = true });
        if (!IsEndless) StartLesson();
        bool awaitsLesson = Lessons.LevelHasPreGameFTUE(StoryLevel) && !Lessons.HasCompletedPreGameLevelFTUE(StoryLevel);
        closeButton.SetActive(!Lessons.FTUEActive && !awaitsLesson);
        ftueArrow.SetActive(StoryLevel == 1);
        int level = StoryLevel;
        FireFunnelStep(level switch { 2 => b_EnterMatch3FromHub, 3 => b_OpenMatch3LevelThree, _ => null });
    }

    static void StartLesson()
    {
        if (Lessons.Match3FTUEDisabledBelowLevel > StoryLevel) return;
        if (StoryLevel == 1 && !Lessons.HasCompletedFTUE(FTUESectionId.Match3Introduction))
            Lessons.RunFTUE(FTUESectionId.Match3Introduction, false, true, true).Forget();
        else if (StoryLevel <= 3) Lessons.RunFTUE(FTUESectionId.Match3PlayButton, true, true, true).Forget();
    }

    void BindFashionBoost()
    {
        bool isShown = BoosterService.StreakBonusApplies;
        fashionBoostContainer.Object.SetActive(isShown);
        goalSheet.SizeDelta = goalSheet.SizeDelta with { Y = isShown ? goalSheetHeight : goalSheetHeightAlone };
        if (!isShown) return;
        int streak = Player.CoreData.Streak;
        if (streak > 0 && LevelFlow.NewStreakFlag) fashionBoostContainer.Slide(streak - 1, streak);
        else fashionBoostContainer.Show(streak);
        LevelFlow.NewStreakFlag = false;
    }

    void BindEventBonus()
    {
        var (countsGems, countsWins) = (EventService.CascadeEventChestData.IsEventActive, EventService.SeasonPassChestData.IsEventActive);
        int multiplier = EventMultiplier;
        multiplierTag.Transform.Parent!.Object.SetActive((countsGems || countsWins) && !IsEndless && multiplier > 1);
        multiplierTag.Text = $"×{multiplier}";
        infoPopupBonus.Hide();
        infoPopupFashionBoost.Hide();
        infoPopupGemImage.Sprite = CascadeTier.Current?.Gem;
        infoPopupGemImage.Object.SetActive(countsGems);
        infoPopupBodyTxt.Set(!countsGems ? passBonusText : countsWins ? bothBonusText : gemBonusText, [multiplierTag.Text]);
        seasonPassPoints.Set(new LocID(multiplier == 1 ? "PreGame_OnePoint" : "PreGame_Points"), [$"{multiplier}"]);
    }

    void RefreshEvents()
    {
        progressionEventContainer.ShowProgressionEvent();
        cascadeEventContainer.ShowCascade(CascadeTier.Current, EventService.CurrentCascadeCurrency);
        seasonPassContainer.SetActive(EventService.SeasonPassChestData.IsEventActive);
    }

    void OpenEvent(string group, string buttonId)
    {
        EventManager.Fire(this, new UIButtonClickedEvent { ScreenName = ScreenName, ButtonId = buttonId });
        EventService.TryOpenEventPopup(group, "EventWidgetPressed", ScreenName).Forget();
    }

    static async Task ExitLevelChangeGameStatesAsync()
    {
        await FSM_Match3.GoHome();
        bool awaitsRank = IsSwitchedOn("decoration_ftue_order") && !Lessons.HasCompletedFTUE(FTUESectionId.ReputationEarned1);
        if (StoryLevel == OpenTaskMenuLevel && awaitsRank) await GameFSM.FSM.ChangeStateAsync("TasksMenu");
    }

    void FireFunnelStep(PrimaryFTUESectionId? step)
    {
        if (step is { } id) EventManager.Fire(this, new PrimaryFTUESectionEvent(id));
    }
}

/// <summary>Explains the winning streak.</summary>
public sealed class PNL_PreGame_FashionBoost : UIPanel_Validated
{
    [Authored] StreakCard card = null!;

    public void UI_PlayClicked() => LeaveFor("PlayLevel");

    public void UI_ExitCliked() => LeaveFor("PreGame");

    protected override void OnTurnOn() => card.Show(Player.CoreData.Streak);

    static void LeaveFor(string state)
    {
        if (FSM_Match3.IsIn("FashionBoostInfo")) FSM_Match3.FSM.ChangeState(state);
    }
}

/// <summary>A photo that drops onto its sheet a moment after the one before it, and lies askew.</summary>
public sealed class DroppedPhoto : Component
{
    const float FirstDelay = 0.12f, Interval = 0.07f, DropSeconds = 0.22f;

    static readonly float[] tilts = [4, -1, -4, 2];

    protected override void Start()
    {
        int place = Transform.Parent!.SiblingIndex - 1;     // the template comes first
        Transform.LocalRotation = tilts[Math.Max(place, 0) % tilts.Length];
        Transform.LocalScale = default;
        Transform.TweenScale(1, DropSeconds).WithEase(Ease.OutBack).WithDelay(FirstDelay + place * Interval);
    }
}
