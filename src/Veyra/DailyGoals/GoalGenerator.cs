using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Logging;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;

namespace Veyra.DailyGoals;

/// <summary>
/// One kind of goal: creates such goals, recognises them by their ids, counts the player's progress, and provides their texts.
/// </summary>
public abstract class GoalGenerator : SettingsAsset
{
    /// <summary>Ids are saved, in an object that the server allows little room.</summary>
    protected const int LongestId = 30;

    [Authored] Sprite? icon;

    /// <summary>From its entry in the server's settings.</summary>
    [NotAuthored] public GoalGeneratorSettings Settings { get; set; } = new();

    /// <summary>The game mode in which its goals can be reached.</summary>
    protected virtual string Mode => "Match3";

    protected static bool StoryGoesOn => ServerService.User.CurrentMainStoryChapter <= VeyraServerSettings.Settings.MaxChapter;

    protected LocSubstring AmountText => $"{Settings.CollectAmount}";

    public IEnumerable<Goal> GenerateGoals() => GoalIds().Select(CreateNewGoal);

    public virtual bool IsOwnGoal(Goal goal) => GoalIds().Contains(goal.Id);

    /// <summary>Whether the goal may be offered, and kept.</summary>
    public virtual bool IsValid(Goal goal) => true;

    /// <summary>Starts counting progress, unless it already does. False if the goal can't be counted.</summary>
    public bool SetupEventListener(Goal goal)
    {
        if (goal.StopListening is null) Listen(goal);
        return goal.StopListening != null;
    }

    public void RemoveEventListener(Goal goal)
    {
        goal.StopListening?.Invoke();
        goal.StopListening = null;
    }

    public virtual Sprite? GetIcon(Goal goal) => icon;

    public virtual LocID GetGoalLocId(Goal goal) => Settings.DescriptionLocId;

    /// <summary>What replaces [0], [1] … in the goal's text.</summary>
    public virtual LocSubstring[] GetLocSubStrings(Goal goal) => [AmountText];

    /// <summary>Takes the player to where the goal can be reached.</summary>
    public virtual void GoToGoal(Goal goal) => GameFSM.FSM.ChangeStateAsync(Mode).Forget();

    public virtual bool GoalIsClaimable(Goal goal) => goal.Amt < 1;

    public Goal CreateNewGoal(string goalId)
    {
        if (goalId.Length > LongestId)
            Log.Warning(nameof(GoalService), $"Goal id '{goalId}' is longer then recommended max length of {LongestId}");
        return new() { Id = goalId, GoalGenerator = this, Amt = Settings.CollectAmount };
    }

    public void IncrementGoalAmount(Goal goal, int amount) => SetGoalAmount(goal, goal.Amt - amount);

    public void SetGoalAmount(Goal goal, int newAmount)
    {
        bool isCompletedNow = goal.Amt > 0 && newAmount < 1;
        goal.Amt = Math.Max(newAmount, 0);
        Service.Get<GoalService>().NoteProgress();
        if (!isCompletedNow) return;
        RemoveEventListener(goal);
        EventManager.Fire(this, new GoalCompletedEvent { GoalId = goal.Id });
    }

    /// <summary>The ids of all goals that it could offer now.</summary>
    protected abstract IEnumerable<string> GoalIds();

    /// <summary>Calls <see cref="Count"/> for each kind of event that counts, or not at all if it can't read the id.</summary>
    protected abstract void Listen(Goal goal);

    /// <param name="progress">How much an event contributes to the goal.</param>
    protected void Count<T>(Goal goal, Func<T, int> progress) where T : struct
    {
        Action<object, T> listener = (_, happened) =>
        {
            if (progress(happened) is not 0 and int amount) IncrementGoalAmount(goal, amount);
        };
        EventManager.Listen(listener);
        goal.StopListening += () => EventManager.RemoveListener(listener);
    }

    protected void CountEach<T>(Goal goal, Func<T, bool> counts) where T : struct => Count<T>(goal, happened => counts(happened) ? 1 : 0);
}

/// <summary>A generator whose ids consist of a prefix and a variant, as in "bomb_2".</summary>
public abstract class Prefixed_GoalGenerator(string prefix) : GoalGenerator
{
    public override bool IsOwnGoal(Goal goal) => goal.Id.StartsWith(prefix, StringComparison.Ordinal);

    protected abstract IEnumerable<string> Variants();

    protected bool FitsInId(string variant) => prefix.Length + variant.Length <= LongestId;

    protected sealed override IEnumerable<string> GoalIds() => Variants().Select(variant => prefix + variant);

    protected string VariantOf(Goal goal) => IsOwnGoal(goal) ? goal.Id[prefix.Length..] : "";

    /// <summary>One of the numbers that follow the prefix, separated by "_".</summary>
    protected int? NumberOf(Goal goal, int place = 0) =>
        int.TryParse(VariantOf(goal).Split('_').ElementAtOrDefault(place), out int number) ? number : null;
}
