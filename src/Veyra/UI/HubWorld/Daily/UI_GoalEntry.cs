using Larkspur.Events;
using Larkspur.Localisation;
using Veyra.Core;
using Veyra.Events;
using Goal = Veyra.Server.Goal;

namespace Veyra.UI;

/// <summary>One goal in today's list: what to do, the progress so far, and what it pays.</summary>
public sealed class UI_GoalEntry : Component
{
    const float ShrinkSeconds = 0.25f;

    [Authored] Image icon = null!;
    [Authored] UILocLabelBase description = null!;
    [Authored] ProgressBar completedSlider = null!;
    [Authored] PriceTag goalPointsReward = null!, cashReward = null!, creditReward = null!;
    [Authored] SceneObject claimButton = null!, goButton = null!;

    /// <summary>The green and the tick of a completed goal.</summary>
    [Authored] SceneObject doneMark = null!;

    PNL_Goals_Popup goalsPopup = null!;
    float? height;

    [NotAuthored] public Goal Goal { get; private set; } = null!;

    public bool IsClaimable => Goal?.GoalGenerator?.GoalIsClaimable(Goal) == true;
    public SceneObject ClaimButton => claimButton;

    internal Transform PointsIcon => goalPointsReward.Icon.Transform;
    internal Transform CashIcon => cashReward.Icon.Transform;
    internal Transform CreditIcon => creditReward.Icon.Transform;

    public void BindGoal(Goal goal, PNL_Goals_Popup goalsPopup)
    {
        var generator = goal.GoalGenerator ?? throw new InvalidOperationException("Goal generator is null on goal: " + goal.Id);
        (Goal, this.goalsPopup) = (goal, goalsPopup);
        var settings = generator.Settings;
        Shrink(0);
        icon.Sprite = generator.GetIcon(goal);
        description.Set(generator.GetGoalLocId(goal), generator.GetLocSubStrings(goal));
        completedSlider.Show(settings.CollectAmount - (IsClaimable ? 0 : goal.Amt), settings.CollectAmount);
        Show(goalPointsReward, settings.RewardGoalPoints);
        Show(cashReward, settings.RewardCash);
        Show(creditReward, settings.RewardCredits);
        doneMark.SetActive(IsClaimable);
        claimButton.SetActive(IsClaimable);
        goButton.SetActive(!IsClaimable && settings.Category != GoalCategory.CompleteAllDaily);

        static void Show(PriceTag tag, int amount)
        {
            tag.Object.SetActive(amount > 0);
            tag.Show(tag.Icon.Sprite, $"{amount}");
        }
    }

    public void UI_ClaimGoalButtonClicked() => goalsPopup.Claim(this);

    public void UI_GoButtonClicked() => goalsPopup.GoTo(Goal);

    public void UI_DebugCompleteGoal()
    {
        if (!DebugTools.AreAllowed) return;
        Goal.Amt = 0;
        UI_ClaimGoalButtonClicked();
    }

    /// <summary>The goals below move up as it shrinks.</summary>
    internal async Task ShrinkAway() => await Tween.To(() => 0f, Shrink, 1f, ShrinkSeconds).WithEase(Ease.InQuad).WithOwner(this);

    void Shrink(float share)
    {
        var rect = Object.Rect!;
        height ??= rect.SizeDelta.Y;
        rect.SizeDelta = rect.SizeDelta with { Y = height.Value * (1 - share) };
        rect.LocalScale = new(1 - share);
    }
}

/// <summary>A chest beside the bar of points, with its mark on the bar. Once reached, it rattles until it is pressed.</summary>
public sealed class UI_GoalRewardIcon : Component
{
    [Authored] Prize prize = null!;
    [Authored] Sprite shutSprite = null!, openSprite = null!;
    [Authored] Image? mark;
    [Authored] Sprite reachedMark = null!, aheadMark = null!;

    [NotAuthored] public string RewardId { get; private set; } = "";

    public bool ReadyToClaim => prize.State == PrizeState.Ready;
    public bool Opened => prize.State == PrizeState.Taken;

    /// <param name="unlocked">Whether it was reached earlier. It then counts as opened.</param>
    public void BindReward(string rewardId, bool unlocked, int pointsToWin, int maxPoints)
    {
        RewardId = rewardId;
        mark!.GetComponentInChildren<Label>()!.Text = $"{pointsToWin}";
        mark.Object.Rect!.AnchorMin = mark.Object.Rect.AnchorMax = new(0.5f, (float)pointsToWin / Math.Max(1, maxPoints));
        Show(unlocked ? PrizeState.Taken : PrizeState.Waiting);
    }

    public void AllowRevealReward()
    {
        if (prize.State == PrizeState.Waiting && RewardId != "") Show(PrizeState.Ready);
    }

    public void UI_RewardIconClicked()
    {
        if (!ReadyToClaim) return;
        Show(PrizeState.Taken);
        prize.Stamp();
        EventManager.Fire(this, new GoalRewardClickedEvent { RewardItemId = RewardId });
    }

    void Show(PrizeState state)
    {
        prize.Show(state);
        prize.Icon.Sprite = state == PrizeState.Taken ? openSprite : shutSprite;
        mark!.Sprite = state == PrizeState.Waiting ? aheadMark : reachedMark;
    }
}
