using System.Globalization;
using Larkspur.Events;
using Larkspur.Localisation;
using Larkspur.Utilities;
using Veyra.Core;
using static Veyra.Match3.LevelServices;

namespace Veyra.UI;

/// <summary>Base of the screens on which a level can be given up. First, they show one by one what would be lost.</summary>
public abstract class PNL_BaseM3LoseProgressPanel : PNL_BaseMatch3Panel
{
    [Authored] protected ClockFace face = null!;
    [Authored] UIGoalList goalList = null!;

    protected readonly PressGuard guard = new();

    bool shownWinStreakLose, shownCascadeEventLose;

    /// <summary>The last level given up since the game was started.</summary>
    public static int LastLevelLostThisSession { get; private set; }

    [ProgramLoad]
    static void ForgetLastLoss() => LastLevelLostThisSession = 0;

    public void ResetConfirmation() => shownWinStreakLose = shownCascadeEventLose = false;

    protected override void OnTurnOn()
    {
        base.OnTurnOn();
        ResetConfirmation();
        face.ShowQuestion();
        goalList.BindGoals(false);
    }

    /// <summary>Shows the next thing that would be lost. Returns false if there is none left: the level is then given up.</summary>
    protected bool TryShowConfirmation()
    {
        bool knowsStreaks = BoosterService.WinStreakBonusEnabled && StoryLevel >= LevelSettings.EnableStreakBonusLevel;
        if (knowsStreaks && LevelFlow.PreviousStreak > 0 && !shownWinStreakLose)
        {
            face.ShowStreakLoss(LevelFlow.PreviousStreak);
            return shownWinStreakLose = true;
        }
        if (LevelFlow.RewardedCasadePoints != 0 && CascadeTier.Current is { } tier && !shownCascadeEventLose)
        {
            face.ShowGemLoss(tier, EventService.CurrentCascadeCurrency, LevelFlow.RewardedCasadePoints);
            return shownCascadeEventLose = true;
        }
        if (LevelFlow.TurnsTaken > 0) (LevelFlow.PreviousStreak, LastLevelLostThisSession) = (0, LevelNumber);
        return false;
    }

    /// <summary>The heart was taken at the first move; this only shows it. The first time, Ines explains.</summary>
    protected async Task ShowHeartLoss()
    {
        SetInteractable(false);
        if (!LevelFlow.LifeConsumedForCurrentLevel) return;
        await face.BreakHeart();
        // However the lesson ends, the player leaves.
        await Task.WhenAny(Lessons.RunFTUE(FTUESectionId.HeartLost, runIfAlreadyCompleted: false, saveCoreDataOnComplete: false));
    }
}

/// <summary>The face of the alarm clock. It shows one thing at a time: its screen's question, a warning, or a heart that breaks.</summary>
public sealed class ClockFace : Component
{
    /// <summary>Seconds for which a bar shows the old value, and in which it then drains.</summary>
    const float DrainDelay = 0.4f, DrainSeconds = 1;

    [Authored] SceneObject question = null!, warning = null!;
    [Authored] UILocLabelBase warningText = null!;
    [Authored] StreakCard loseFashionBoostContainer = null!;
    [Authored] EventStrip loseCascadeContainer = null!;
    [Authored] Animator heartBreak = null!;

    CancellationTokenSource card = new();

    public void ShowQuestion() => Show(question);

    public void ShowStreakLoss(int streak)
    {
        Warn("Lose_Streak", loseFashionBoostContainer, () => loseFashionBoostContainer.Slide(streak, 0)).Forget();
        loseFashionBoostContainer.Show(streak);
    }

    /// <param name="banked">Gems from earlier levels, which the player keeps.</param>
    public void ShowGemLoss(CascadeTier tier, int banked, int gained)
    {
        bool losesPrize = banked < tier.End && banked + gained >= tier.End;
        var gemName = CascadeTier.GemImages.GetGemDisplayName(tier.Colour, gained > 1);
        LocStruct text = new(losesPrize ? "Lose_Prize" : "Lose_Gems", [gained.ToString(CultureInfo.InvariantCulture), gemName]);
        Warn(text, loseCascadeContainer, () => loseCascadeContainer.Bar.GrowTo(tier.ShareOf(banked), DrainSeconds)).Forget();
        loseCascadeContainer.ShowCascade(tier, banked + gained);
    }

    public Task BreakHeart()
    {
        Show(heartBreak.Object);
        EventManager.Fire("HeartBreakAnimationEvent", this);
        return heartBreak.WaitAnimationCompleteAsync();
    }

    protected override void OnDisable() => card.Cancel();

    async Task Warn(LocStruct text, Component subject, Action drain)
    {
        Show(warning);
        subject.Object.SetActive(true);
        warningText.Set(text);
        await Wait.Seconds(DrainDelay, card.Token);
        drain();
    }

    void Show(SceneObject part)
    {
        card.Cancel();
        card = new();
        SceneObject[] all = [question, warning, heartBreak.Object, loseFashionBoostContainer.Object, loseCascadeContainer.Object];
        foreach (var other in all) other.SetActive(false);
        part.SetActive(true);
    }
}
