using System.Numerics;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Progression;
using Veyra.Server;
using Veyra.StoryScenes;
using Veyra.TaskSystem;
using static Veyra.Server.Narrative;

namespace Veyra.UI;

/// <summary>The tape and the seal across a chapter that is still locked.</summary>
public sealed class ChapterGate : Component
{
    const float SwellSeconds = 0.28f, SnapSeconds = 0.3f, ClipSeconds = 0.45f;

    [Authored] Transform seal = null!, notice = null!, photo = null!;

    /// <summary>Each has its pivot at the end to which it snaps back.</summary>
    [Authored] Transform[] tapes = [];

    [Authored] ParticleSystem splinters = null!;
    [Authored] CanvasGroup blankCards = null!;
    [Authored] UILocLabelBase starGatedChapterLabel = null!;
    [Authored] PriceTag chapterUnlockButton = null!;

    public Transform Seal => seal;

    public void Show(LocStruct words, int cost, bool hasButton)
    {
        foreach (var part in tapes.Append(seal).Append(notice)) part.LocalScale = Vector3.One;
        blankCards.Alpha = 1;
        starGatedChapterLabel.Set(words);
        chapterUnlockButton.Object.SetActive(hasButton);
        if (cost > 0) chapterUnlockButton.Show(Currency.StarsCode, cost);
        else chapterUnlockButton.Show(null, "");
    }

    /// <summary>The seal swells and bursts, the tapes snap back, and the photo is clipped in.</summary>
    public Task Burst(CancellationToken cancel)
    {
        var burst = new TweenSequence()
            .Insert(0, notice.TweenScale(0, SwellSeconds).WithEase(Ease.InBack))
            .Insert(0, seal.TweenScale(1.3f, SwellSeconds).WithEase(Ease.InQuad))
            .InsertCallback(SwellSeconds, () => splinters.Play())
            .Insert(SwellSeconds, seal.TweenScale(0, 0.06f))
            .Insert(SwellSeconds, Tween.To(() => blankCards.Alpha, alpha => blankCards.Alpha = alpha, 0f, SnapSeconds + ClipSeconds))
            .Insert(SwellSeconds + SnapSeconds, photo.PunchScale(new(0.12f), ClipSeconds, vibrato: 2));
        foreach (var tape in tapes) burst.Insert(SwellSeconds, tape.TweenScale(new Vector3(0, 1, 1), SnapSeconds).WithEase(Ease.OutCubic));
        return Wait.Seconds(SwellSeconds + SnapSeconds + ClipSeconds, cancel).AsTask();
    }
}

/// <summary>
/// The gift at the end of a chapter's bar. Pressing it shows the rewards for finishing the chapter, until the next press anywhere.
/// </summary>
public sealed class ChapterRewardsBubble : Component
{
    [Authored] SceneObject bubble = null!, rewardCardParent = null!, rewardTemplate = null!, styleRewards = null!;
    [Authored] UILocLabelBase styleRewardAmountLabel = null!;

    readonly List<UI_BoosterRewardDisplay> shown = [];
    bool isPressedToClose;

    /// <param name="hasRewards">False for chapters that pay nothing.</param>
    public void Offer(bool hasRewards)
    {
        Object.SetActive(hasRewards);
        bubble.SetActive(false);
    }

    public void UI_SetupChapterRewardsTooltip()
    {
        if (isPressedToClose) return;
        var progression = Service.Get<ProgressionSystemService>();
        var (now, then) = (progression.CurrentProgressPoint, progression.CurrentProgressPoint);
        then.storyChapterProgression[NarrativeMode.MarenNarrative] = new(PlayerStory.MainChapter + 1, "");
        progression.ProgressionSystem.FetchNarrativeProgressRewardsAndUnlocksForRange(now, then, out var rewards, out var unlocks);

        bubble.SetActive(true);
        rewards.RemoveAll(progression.IsRewardHidden);
        shown.Fill(rewards.Count, rewardTemplate, rewardCardParent);
        foreach (var (display, reward) in shown.Zip(rewards)) display.Show(reward.Id, reward.Amount);
        int styles = unlocks.Count(PlayerFigure.CanWear);
        styleRewards.SetActive(styles > 0);
        styleRewards.Transform.SetAsLastSibling();
        styleRewardAmountLabel.SetTextDirectly($"{styles}");
        bubble.Transform.LocalScale = new(0.7f);
        bubble.Transform.TweenScale(1, 0.2f).WithEase(Ease.OutBack);
    }

    protected override void Update()
    {
        if (!Input.WasPointerPressed()) return;
        isPressedToClose = bubble.ActiveSelf;
        bubble.SetActive(false);
    }
}

/// <summary>One room of the decoration tasks, as a small photo.</summary>
public sealed class UI_RoomButton : Component
{
    [Authored] Image picture = null!;
    [Authored] Shape frame = null!;
    [Authored] SceneObject LockedContainer = null!;
    [Authored] Color chosenFrame = Color.White, lockedPicture = Color.White;

    Action? choose;

    public void Show(Sprite? photo, bool isChosen, bool isOpen, Action onChosen)
    {
        (choose, picture.Sprite) = (onChosen, photo);
        picture.Color = isOpen ? Color.White : lockedPicture;
        frame.Color = isChosen ? chosenFrame : Color.White;
        Transform.LocalScale = new(isChosen ? 1.12f : 1);
        LockedContainer.SetActive(!isOpen);
    }

    public void UI_Choose() => choose?.Invoke();
}
