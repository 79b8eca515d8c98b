using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Events;
using Veyra.Progression;
using Veyra.Server;
using Veyra.TaskSystem;

namespace Veyra.UI;

/// <summary>The chapter's progress: a notch at the end of each task, with a present if the task brings one.</summary>
public sealed class HubNarrativeProgressBar : Component
{
    const int RewardsMilliseconds = 2000;

    [Authored] ProgressBar bar = null!;
    [Authored] HubNarrativeProgressBarNotch notchTemplate = null!;
    [Authored] UILocLabelBase chapterText = null!;
    [Authored] float progressionAnimDuration = 1.5f, zoomEffectDuration = 0.25f, zoomedInScale = 2;

    /// <summary>The bar's world position while it is shown enlarged.</summary>
    [Authored] Vector2 zoomedInPosition;

    readonly List<HubNarrativeProgressBarNotch> existingNotches = [];
    Vector2 originalPosition;
    int tasks, completed;

    public void SetupProgressBar()
    {
        int chapter = ServerService.User.Narrative.CurrentNarBranch.StoryChapter;
        chapterText.SetSubstituteStrings(new LocSubstring($"{chapter:00}"));
        var steps = Service.Get<TaskSystemService>().GetChapterNode(chapter)?.GetAllTaskNodesForChapter(TaskNode.TaskType.StandardTask)
            ?? [];
        (tasks, completed) = (steps.Count, steps.Count(task => task.CheckIfHasBeenCompleted()));
        Object.SetActive(tasks > 0);        // after the last chapter there is none
        while (existingNotches.Count < tasks)
            existingNotches.Add(
                notchTemplate.Object.Instantiate(notchTemplate.Transform.Parent!.Object).GetComponent<HubNarrativeProgressBarNotch>()!);
        for (int i = 0; i < existingNotches.Count; i++)
        {
            if (i < tasks) existingNotches[i].Show(steps[i], (i + 1f) / tasks, isReached: i < completed);
            else existingNotches[i].Hide();
        }
        RefreshProgressBar();
    }

    public void RefreshProgressBar()
    {
        (bar.Object.Rect!.AnchoredPosition, bar.Transform.LocalScale) = (originalPosition, new(1));
        bar.Show(completed, tasks);
    }

    /// <summary>Shows the last step from close up as it fills, and then its rewards.</summary>
    public async Task ShowRewardsAnim()
    {
        SetupProgressBar();
        if (completed > 0)
        {
            bar.Transform.LocalScale = new(zoomedInScale);
            bar.Transform.Position = new(zoomedInPosition, bar.Transform.Position.Z);
            bar.Show(completed - 1, tasks);
            await bar.GrowTo(completed, progressionAnimDuration).WithEase(Ease.Linear);
            _ = bar.Object.Rect!.TweenAnchoredPosition(originalPosition, zoomEffectDuration).WithEase(Ease.Linear);
            await bar.Transform.TweenScale(1, zoomEffectDuration).WithEase(Ease.Linear);
        }
        var rewards = Service.Get<UIPanelService>().GetPanel(UIPanelIds.TaskCompletedRewards).ShowPopupAsync();
        await Wait.Milliseconds(RewardsMilliseconds);
        RefreshProgressBar();
        await rewards;
    }

    protected override void Awake()
    {
        originalPosition = bar.Object.Rect!.AnchoredPosition;
        EventManager.Listen<ChapterChangedEvent>(SetupProgressBar, this);
    }
}

public sealed class HubNarrativeProgressBarNotch : Component
{
    [Authored] SceneObject presentHierarchy = null!;

    /// <param name="place">From 0 at the bar's start to 1 at its end.</param>
    public void Show(TaskNode task, float place, bool isReached)
    {
        Object.SetActive(true);
        Object.Rect!.AnchorMin = Object.Rect.AnchorMax = new(place, 0.5f);
        presentHierarchy.SetActive(!isReached && Service.Get<ProgressionSystemService>().DoesTaskUnlockNewRewards(task));
    }

    public void Hide() => Object.SetActive(false);
}
