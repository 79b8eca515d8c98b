using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Events;
using Veyra.Progression;
using Veyra.Server;
using Veyra.TaskSystem;

namespace Veyra.UI;

/// <summary>The tape measure that shows how many of a room's tasks are done, with a present at each that has a prize.</summary>
public sealed class DecorationProgressBar : Component
{
    const float RunOutSeconds = 0.5f, FlightSeconds = 0.6f;

    [Authored] RectTransform blade = null!, prizeContainer = null!;
    [Authored] Label doneLabel = null!, totalLabel = null!;
    [Authored] SceneObject progressPointTemplate = null!;

    /// <summary>Flies from a place that was furnished to the tape.</summary>
    [Authored] Transform rewardFlyout = null!;

    readonly List<DecorationPrizePoint> points = [];
    List<TaskNode> tasks = [];
    Tween runningOut;

    public void Show(List<TaskNode> tasks)
    {
        this.tasks = tasks;
        Object.SetActive(this.tasks.Count > 0);
        if (this.tasks.Count == 0) return;
        runningOut.Kill();
        int done = this.tasks.Count(task => task.CheckIfHasBeenCompleted());
        Draw(done);
        totalLabel.Text = $"/{this.tasks.Count}";
        var prized = this.tasks.FindAll(task => PrizeOf(task).Length > 0);
        points.Fill(prized.Count, progressPointTemplate, prizeContainer.Object);
        for (int i = 0; i < prized.Count; i++) points[i].Show(prized[i], i, (this.tasks.IndexOf(prized[i]) + 1f) / this.tasks.Count);
    }

    /// <summary>Flies a star to the tape, which then runs out as far as the task just done.</summary>
    public async Task Advance(TaskNode task, Vector3 start)
    {
        int done = tasks.IndexOf(task) + 1;
        if (done == 0) return;
        var track = prizeContainer.Rect;
        var to = Vector3.Transform(new(track.Left + track.Width * done / tasks.Count, track.Center.Y, 0), prizeContainer.LocalToWorld);
        rewardFlyout.Object.SetActive(true);
        rewardFlyout.Position = start with { Z = to.Z };
        await rewardFlyout.TweenPosition(to, FlightSeconds).WithEase(Ease.InBack);
        rewardFlyout.Object.SetActive(false);
        Audio.Play("Decoration_Tape");
        await (runningOut = Tween.To(() => done - 1f, Draw, (float)done, RunOutSeconds).WithEase(Ease.OutCubic).WithOwner(this));
    }

    public DecorationPrizePoint? FindPrize(TaskNode task) => points.Find(point => point.Object.ActiveSelf && point.Task == task);

    public static NarrativeProgressionItem[] PrizeOf(TaskNode task) =>
        Service.Get<ProgressionSystemService>().ProgressionSystem.FetchProgressUnlocksForTask(task) ?? [];

    void Draw(float done)
    {
        blade.AnchorMax = new(done / tasks.Count, 1);
        doneLabel.Text = $"{MathF.Ceiling(done)}";
    }
}

/// <summary>A present on the tape. Pressing it shows what is inside.</summary>
public sealed class DecorationPrizePoint : Component
{
    [Authored] Prize present = null!;

    /// <summary>Presents use these in turn.</summary>
    [Authored] Sprite[] rewardSprites = [], openSprites = [];

    [Authored] SceneObject tick = null!, bubble = null!;
    [Authored] UI_DecorationProgressBarPrize rewards = null!;

    /// <summary>Seconds for which the bubble stays.</summary>
    [Authored] float turnOffSceneObjectDelay = 2;

    double bubbleEnd;
    int number;

    [NotAuthored] public TaskNode Task { get; private set; } = null!;

    /// <param name="number">Which present of the tape it is, from 0.</param>
    /// <param name="share">Its position along the tape, from 0 to 1.</param>
    public void Show(TaskNode task, int number, float share)
    {
        (Task, this.number) = (task, number);
        Object.Rect!.AnchorMin = Object.Rect.AnchorMax = new(share, 0.5f);
        rewards.SetRewards(DecorationProgressBar.PrizeOf(task));
        SetClaimed(task.CheckIfHasBeenCompleted());
    }

    public void SetReady() => present.Show(PrizeState.Ready);

    public void SetClaimed(bool isClaimed)
    {
        present.Show(PrizeState.Waiting);
        var sprites = isClaimed ? openSprites : rewardSprites;
        present.Icon.Sprite = sprites[number % sprites.Length];
        tick.SetActive(isClaimed);
    }

    public void UI_ClickPresent()
    {
        EventManager.Fire(
            this, new UIButtonClickedEvent { ScreenName = PNL_EnvironmentDecorations.ScreenName, ButtonId = "progressRewardIcon" });
        bubbleEnd = Clock.UnscaledTime + turnOffSceneObjectDelay;
        bubble.SetActive(true);
    }

    protected override void Update()
    {
        if (bubble.ActiveSelf && (Clock.UnscaledTime > bubbleEnd || Input.WasPointerPressed())) bubble.SetActive(false);
    }
}

/// <summary>The contents of a prize, side by side, each kind once.</summary>
public sealed class UI_DecorationProgressBarPrize : Component
{
    [Authored] SceneObject rewardTemplate = null!;

    readonly List<UI_BoosterRewardDisplay> rewards = [];

    public void SetRewards(IEnumerable<NarrativeProgressionItem> rewards)
    {
        var kinds = rewards.Select(reward => reward.itemInfo).Where(item => IsKnown(item.Id))
            .GroupBy(item => KindOf(item.Id), item => RewardLook.OfItem(item.Id, item.Amount)!.Value).ToList();
        this.rewards.Fill(kinds.Count, rewardTemplate, Object);
        foreach (var (display, kind) in this.rewards.Zip(kinds))
            display.Show(kind.First() with { Amount = kind.Sum(look => look.Amount) });
    }

    /// <summary>Whether it can be shown. If not, the log says what is missing.</summary>
    bool IsKnown(string itemId)
    {
        if (ServerService.GetCatalogItem(itemId) is null)
            EngineLog.Error($"Cannot find catalog item for reward {itemId}. Add it to the catalogue, or correct the task's prize.", this);
        else if (RewardLook.OfItem(itemId, 1) is null)
            EngineLog.Error($"Couldn't find reward '{itemId}' in sprite dictionary! Give its item an icon.", this);
        else return true;
        return false;
    }

    /// <summary>Timed items with the same effect are of one kind, however long they last.</summary>
    static string KindOf(string itemId) =>
        ServerService.GetCatalogItem(itemId) is { UsagePeriod: not null, ItemClass: { } lasting } ? lasting : itemId;
}
