using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Logging;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Events;
using Veyra.Match3;
using Veyra.Scripts;
using Veyra.Server;
using static Veyra.Events.GoalsClaimedEvent;
using Goal = Veyra.Server.Goal;

namespace Veyra.DailyGoals;

/// <summary>
/// Manages the player's goals: draws one of each category per day of the server's clock, tops up the standing ones, counts progress, and
/// claims the goals that the player has marked.
/// </summary>
[DependsOn(typeof(ServerService), typeof(PlayerSessionService), typeof(ITaskSystemService), typeof(ICharacterCustomisationService),
    typeof(IHubDecorationService))]
public sealed class GoalService : IServiceAsync, IRegisterEmbeddedScriptInterface
{
    readonly List<GoalGenerator> goalGenerators = [];

    /// <summary>Marked for claiming but not claimed yet, in the order in which they were marked.</summary>
    readonly List<Goal> pendingClaimGoals = [];

    readonly MainThreadLock updateGoalsLock = new();
    bool hasGenerators, isSaveDue;

    public string EssentialsLoadingMessage => "Loading Goals";
    public string FinalLoadingMessage => "";

    public IEnumerable<IEmbeddedScriptInterface> EmbeddedScriptInterfaces => [new GoalsEmbeddedScriptInterface(this)];

    public bool GoalsDirty { get; private set; }
    public bool ClaimingGoals { get; private set; }

    public bool CanGenerateGoals => FeatureToggles.GoalsEnabled;

    /// <summary>Whether the goals' button is shown.</summary>
    public bool GoalsEnabled => CanGenerateGoals && EmbeddedScriptService.ExecuteCustom<bool>("GoalsEnabled");

    public bool GoalsUnlocked => CanGenerateGoals && EmbeddedScriptService.ExecuteCustom<bool>("GoalsUnlocked");

    public DateTime DailyGoalResetTime => Now.Date.AddDays(1);
    public TimeSpan TimeUntilDailyGoalReset => DailyGoalResetTime - Now;

    static DateTime Now => ServerService.ServerTimeUTCNow;

    /// <summary>Never cached: an answer from the server replaces it.</summary>
    static GoalData Data => ServerService.User.Goals;

    public async Task InitEssentials()
    {
        if (!CanGenerateGoals)
        {
            Data.Goals = [];
            return;
        }
        var loaded = await Task.WhenAll(VeyraServerSettings.Settings.GoalSettings.Generators.Select(LoadGoalGenerator));
        goalGenerators.AddRange(loaded.OfType<GoalGenerator>());
        hasGenerators = true;
        UpdateUserGoalGenerators();
        GenerateUserGoals();
        ClearInvalidGoals();
        SetupGoalEventListeners();
        Data.GetGoalRewards();
        await SaveIfDirtyAsync(ensureSaveSuccessful: true);
        EventManager.Listen<UserDataUpdatedEvent>(RefreshLocalGoalData);
        Service.Get<PlayerSessionService>().AppLostFocus += () => OnAppLostFocus().Forget();
    }

    public Task InitFinal() => Task.CompletedTask;

    public void SetGoalsDirty(bool dirty) => GoalsDirty = dirty;

    public Goal? GetGoal(string goalId)
    {
        var goal = Data.Goals.Find(goal => goal.Id == goalId);
        if (goal is null || IsBound(goal)) return goal;
        Report($"Unable to find goal generator for goal: {goalId}, ignoring goal");
        return null;
    }

    public int GetClaimableGoalsCount() => Data.Goals.Count(goal => goal.GoalGenerator?.GoalIsClaimable(goal) == true);

    public int GetUncompletedDailyGoals() => Data.Goals.Count(goal => goal.Amt > 0 && (goal.IsDaily || goal.GoalGenerator is null));

    // The list

    /// <summary>
    /// Tops up the standing goals, and draws new daily ones on a new day, unless a goal that the player has marked is still unclaimed. They
    /// start counting after the next save.
    /// </summary>
    public void GenerateUserGoals()
    {
        if (Now.Date != Data.GoalDate.Date && pendingClaimGoals.Count == 0)
        {
            ClearDailyGoals();
            var categories = GetAllNewValidGoals(dailyGoals: true).GroupBy(goal => goal.GoalGenerator!.Settings.Category).ToList();
            foreach (var category in categories) Add(category.ElementAt(Chance.Range(0, category.Count())));
            Data.GoalDate = Now.Date;
        }
        // After the daily ones, since there is a standing goal to finish those.
        foreach (var goal in GetAllNewValidGoals(dailyGoals: false)) Add(goal);
    }

    public IEnumerable<Goal> GetAllNewValidGoals(bool dailyGoals) => goalGenerators
        .Where(generator => generator.Settings.ResetsDaily == dailyGoals)
        .SelectMany(generator => generator.GenerateGoals().Where(generator.IsValid))
        .Where(goal => !Data.Goals.Exists(known => known.Id == goal.Id));

    /// <summary>Whether they are done or not.</summary>
    public void ClearDailyGoals()
    {
        foreach (var goal in Data.DailyGoals)
        {
            goal.GoalGenerator!.RemoveEventListener(goal);
            GoalsDirty = true;
        }
        Data.ClearDailyGoals();
    }

    /// <summary>Drops goals that can't be reached any more, such as when the story has ended. Completed ones stay to be claimed.</summary>
    public void ClearInvalidGoals()
    {
        static bool Stays(Goal goal) => goal.GoalGenerator is { } kind && (kind.IsValid(goal) || kind.GoalIsClaimable(goal));
        foreach (var goal in Data.Goals.FindAll(goal => !Stays(goal)))
        {
            string notice = $"Removing goal '{goal.Id}' as it is no longer valid";
            if (goal.GoalGenerator is null) Report(notice);
            else Log.Info(nameof(GoalService), notice);     // no error: the story has ended, or the wardrobe is sold out
            goal.GoalGenerator?.RemoveEventListener(goal);
            Data.Goals.Remove(goal);
        }
    }

    /// <summary>Gives each goal its generator, and drops those that have none.</summary>
    public void UpdateUserGoalGenerators()
    {
        foreach (var goal in Data.Goals.ToArray())
        {
            if ((goal.GoalGenerator = OwnerOf(goal)) is not { } generator)
            {
                Report($"No goal generator found for goal with id: {goal.Id}, removing");
                Data.Goals.Remove(goal);
            }
            else if (goal.Amt > generator.Settings.CollectAmount)
            {
                Log.Warning(nameof(GoalService),
                    $"Goal has higher required amount then goal generator setting ({generator.Name}), adjusting");
                (goal.Amt, GoalsDirty) = (generator.Settings.CollectAmount, true);
            }
        }
    }

    /// <summary>Starts counting each goal's progress, and drops goals that can't be counted.</summary>
    public void SetupGoalEventListeners() =>
        GoalsDirty |= Data.Goals.RemoveAll(goal => (goal.GoalGenerator ??= OwnerOf(goal))?.SetupEventListener(goal) != true) > 0;

    public void ClearGoalEventListeners() => Data.Goals.ForEach(goal => goal.GoalGenerator?.RemoveEventListener(goal));

    /// <summary>For goals that have just arrived from the server. Until the generators are loaded, they are left as they are.</summary>
    public void RefreshLocalGoalData()
    {
        if (!hasGenerators) return;
        UpdateUserGoalGenerators();
        SetupGoalEventListeners();
    }

    void Add(Goal goal)
    {
        Data.Goals.Add(goal);
        GoalsDirty = true;
    }

    GoalGenerator? OwnerOf(Goal goal) => goalGenerators.Find(generator => generator.IsOwnGoal(goal));

    bool IsBound(Goal goal)
    {
        if (goal.GoalGenerator is null) RefreshLocalGoalData();
        return goal.GoalGenerator != null;
    }

    static async Task<GoalGenerator?> LoadGoalGenerator(GoalSettings.GoalGenerator generatorSettings)
    {
        if (string.IsNullOrEmpty(generatorSettings.Address)) return null;
        try
        {
            var generator = await VeyraAssets.LoadAssetAsync<GoalGenerator>(generatorSettings.Address);
            generator.Settings = generatorSettings.Settings;
            return generator;
        }
        catch (Exception error)
        {
            Report($"Failed to load goal generator {generatorSettings.Address}: {error}");
            return null;
        }
    }

    // Saving and claiming

    /// <summary>Records that a goal has made progress. It is saved at once or, during a level, as soon as that is won or lost.</summary>
    public void NoteProgress()
    {
        GoalsDirty = true;
        if (!isSaveDue) AsyncCall.IgnoreAsyncCall(SaveProgress(), logExceptionAsWarning: true);
    }

    /// <param name="ensureSaveSuccessful">True waits, and asks the player if it fails; false only starts the save.</param>
    public async Task SaveIfDirtyAsync(bool ensureSaveSuccessful, CancellationToken cancellationToken = default)
    {
        using var held = await updateGoalsLock.Lock("Save goals if dirty");
        if (!GoalsDirty) return;
        async Task Save()
        {
            try { await ServerService.User.SaveCoreDataAsync("Save dirty goals", cancellationToken); }
            catch
            {
                GoalsDirty = true;
                throw;
            }
        }
        if (ensureSaveSuccessful) await AsyncCall.TrySaveProgress(Save, AsyncCall.LoadingScreenType.None);
        else AsyncCall.IgnoreAsyncCall(Save(), logExceptionAsWarning: true);
    }

    /// <summary>Marks a goal for the next claim.</summary>
    public void SetPendingClaim(Goal goal)
    {
        if (!IsBound(goal) || IsGoalPending(goal)) return;
        if (!goal.GoalGenerator!.GoalIsClaimable(goal))
            throw new InvalidOperationException("Goal cannot be claimed as it has not been fully collected");
        goal.GoalGenerator.RemoveEventListener(goal);
        pendingClaimGoals.Add(goal);
    }

    public bool IsGoalPending(Goal goal) =>
        pendingClaimGoals.Exists(pending => pending.Id == goal.Id
            && (goal.GoalGenerator is null || goal.GoalGenerator == pending.GoalGenerator));

    /// <summary>After a failure, the goals stay marked. Any that are marked meanwhile are left for the next claim.</summary>
    /// <returns>The ids of those that were paid.</returns>
    public async Task<string[]> ClaimPendingGoals()
    {
        using var held = await updateGoalsLock.Lock("Claim pending goals");
        if (pendingClaimGoals.Count == 0) return [];
        Goal[] sent = [.. pendingClaimGoals];
        ClaimingGoals = true;
        try
        {
            // The server pays only for goals that are saved as completed, and its answer overwrites anything unsaved.
            await ServerService.User.SaveCoreDataAsync("Before claiming goals");
            var answer = await ServerService.User.RunGenericUpdateServerScript("Entity-ClaimGoals", new()
            {
                ["goals"] = Array.ConvertAll(sent, goal => new { id = goal.Id, generatorId = goal.GoalGenerator!.Address }),
                ["rewards"] = Data.GetGoalRewards(),
                ["catalogVersion"] = ServerService.Server.CatalogVersion,
            });
            pendingClaimGoals.RemoveAll(sent.Contains);
            // An older server doesn't say.
            string[] paid = answer["paid"]?.ToObject<string[]>() ?? Array.ConvertAll(sent, goal => goal.Id);
            ClaimedGoal[] claimed = [.. sent.Where(goal => paid.Contains(goal.Id)).Select(Describe)];
            EventManager.Fire(this, new GoalsClaimedEvent
            {
                RewardedCredits = claimed.Sum(goal => goal.RewardedCredits), ClaimedGoals = claimed,
            });
            return paid;
        }
        finally { ClaimingGoals = false; }
    }

    public Task WaitClaimGoalsAsync() => Wait.While(() => ClaimingGoals).AsTask();

    /// <summary>Waits a frame, since one win or purchase counts towards several goals.</summary>
    async Task SaveProgress()
    {
        isSaveDue = true;
        await Wait.NextFrame();
        await Wait.While(static () => Service.TryGet<Match3Service>() is { IsPlayingLevel: true } or { IsEOR: true });
        isSaveDue = false;
        await SaveIfDirtyAsync(ensureSaveSuccessful: false);
    }

    internal static ClaimedGoal Describe(Goal goal) =>
        new()
        {
            GoalId = goal.Id, GoalGeneratorName = goal.GoalGenerator!.Name, RewardedCredits = goal.GoalGenerator.Settings.RewardCredits,
        };

    async Task OnAppLostFocus()
    {
        try
        {
            await SaveIfDirtyAsync(ensureSaveSuccessful: false);
            await ClaimPendingGoals();
        }
        catch (Exception error) { Report($"Error saving dirty goals on app lost focus:\n{error}"); }
    }

    static void Report(string fault) => Log.Error(nameof(GoalService), fault);
}

public sealed class GoalsEmbeddedScriptInterface(GoalService service) : IEmbeddedScriptInterface
{
    public string InterfaceName => "goals";

    public bool Enabled => service.GoalsUnlocked;
    public bool HasClaimableGoals => service.GetClaimableGoalsCount() > 0;
}
