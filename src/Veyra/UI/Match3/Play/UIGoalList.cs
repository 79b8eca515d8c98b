using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Utilities;
using Larkspur.Widgets;
using Veyra.Match3;

namespace Veyra.UI;

/// <summary>A level's goals, with an icon for each. Beside the board, collected pieces fly here and are counted as they land.</summary>
public sealed class UIGoalList : BaseBehaviour, IGoalUI
{
    /// <summary>The template for each goal.</summary>
    [Authored] UIGoalIcon? goalIconTemplate;

    /// <summary>Leaves out the goals of later board sections.</summary>
    [Authored] bool hideDisabledGoals;

    [Authored] Transform? turnCountTarget;

    /// <summary>The effect where a piece lands.</summary>
    [Authored] SceneObject? goalHitPFX;

    readonly Dictionary<GoalTarget, UIGoalIcon> iconTargets = [];
    readonly List<SceneObject> instantiatedGoals = [];
    SceneObjectRecycler goalHitPFXRecycler = null!;

    public bool AllGoalsShownCompleted => GetTotalRemainingDisplayedCount() == 0;

    public int GetTotalRemainingDisplayedCount()
    {
        int remaining = 0;
        foreach (var (target, icon) in iconTargets) remaining += target.TargetCount - icon.DisplayedCount;
        return remaining;
    }

    public Vector2 GetGoalTargetPosition(GoalTarget target) => Find(target) is { } icon ? Flat(icon.GetGoalIconPosition()) : Vector2.Zero;

    public Vector2 GetTurnTargetPosition() => turnCountTarget.OrNull() is { } target ? Flat(target.Position) : Vector2.Zero;

    public void IncrementGoal(GoalTarget target)
    {
        if (Find(target) is not { } icon) return;
        icon.IncrementCount();
        string cue = target.TargetObject.CollectedEvent;
        if (!string.IsNullOrEmpty(cue)) EventManager.Fire(cue, this);
    }

    public int IncrementGoalCount(GoalTarget target) => Find(target)?.IncrementCountInternal() ?? 0;

    public void UpdateVisibleGoals()
    {
        if (!hideDisabledGoals) return;
        foreach (var (target, icon) in iconTargets) icon.Object.SetActive(target.Goal.Enabled);
    }

    public void PulseGoalIcon(GoalTarget target)
    {
        if (Find(target) is not { } icon) return;
        if (goalHitPFXRecycler.IsValid)
        {
            var hit = goalHitPFXRecycler.GetNew();
            hit.GetComponent<ParticleEffectRecycler>()?.SetRecycler(goalHitPFXRecycler);
            hit.Transform.Position = icon.GetGoalIconPosition();
            hit.GetComponent<ParticleSystem>()?.Play();
        }
        icon.PulseGoalIcon();
    }

    public int GetDisplayedCount(GoalTarget target) => Find(target)?.DisplayedCount ?? 0;

    public void SetDisplayCount(GoalTarget target, int count) => Find(target)?.OverrideCount(count);

    /// <summary>Shows the current level's goals.</summary>
    /// <param name="refreshTextOnly">Keeps the icons, and only updates their counts.</param>
    public void BindGoals(bool refreshTextOnly)
    {
        var template = goalIconTemplate.Required(this);
        if (refreshTextOnly)
        {
            foreach (var (target, icon) in iconTargets) icon.SetGoalTarget(target, true);
            UpdateVisibleGoals();
            return;
        }
        iconTargets.Clear();
        foreach (var old in instantiatedGoals) Destroy(old);
        instantiatedGoals.Clear();
        template.Object.SetActive(false);
        if (Service.Get<Match3Service>().BoardController is { } controller)
            foreach (var target in controller.Goals.SelectMany(goal => goal.GetTargets())) AddIcon(template, target);
        UpdateVisibleGoals();
    }

    void AddIcon(UIGoalIcon template, GoalTarget target)
    {
        var icon = template.Instantiate(template.Transform.Parent!.Object);
        instantiatedGoals.Add(icon.Object);
        icon.Object.SetActive(true);
        icon.SetGoalTarget(target, false);
        iconTargets.Add(target, icon);
    }

    protected override void Awake() => goalHitPFXRecycler = new(goalHitPFX, Transform);

    UIGoalIcon? Find(GoalTarget target) => iconTargets.GetValueOrDefault(target);

    static Vector2 Flat(Vector3 place) => new(place.X, place.Y);
}

/// <summary>Makes a card as high as the goals on it, up to the height at which they have to shrink.</summary>
public sealed class UIGoalCard : Component
{
    [Authored] RectTransform? goals;

    /// <summary>Above and below the goals.</summary>
    [Authored] float margin;

    [Authored] float largestHeight;

    protected override void LateUpdate()
    {
        if (goals is null || Object.Rect is not { } card) return;
        float height = Math.Min(largestHeight, goals.Size.Y + margin);
        if (card.SizeDelta.Y != height) card.SizeDelta = card.SizeDelta with { Y = height };
    }
}
