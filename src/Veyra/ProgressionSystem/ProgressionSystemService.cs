using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.RemoteAssets;
using Larkspur.Utilities;
using Newtonsoft.Json.Linq;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using Veyra.TaskSystem;
using static Veyra.Progression.ProgressionSystem;
using static Veyra.Progression.ProgressionSystem.ProgressionDataStruct;
using static Veyra.Server.Narrative;

namespace Veyra.Progression;

/// <summary>Pays for progress: for everything between the point that was last paid for and the one that the player has reached.</summary>
public interface IProgressionSystemService : IService
{
    IProgressionSystem ProgressionSystem { get; }

    bool HasRewardsOrUnlocksToGive { get; }

    bool IsLockedStyle(string styleId);

    /// <summary>Makes the server pay something that isn't part of the progress.</summary>
    /// <param name="claimKey">Set by the server in the player's generic data, so that it pays once; may be null.</param>
    Task ClaimRewardsGeneric(string reason, bool saveNarrative, IReadOnlyCollection<Reward> rewards, string? claimKey);

    /// <summary>Marks all progress as paid for. The caller must make sure that it is.</summary>
    void MarkRewardsAsClaimed();

    List<Reward> GetNewlyAcquiredRewards();
}

/// <inheritdoc cref="IProgressionSystemService"/>
[DependsOn(typeof(RemoteAssetService))]
public sealed class ProgressionSystemService : BaseBehaviour, IServiceAsync, IProgressionSystemService, IPreDownloadRemoteAssets
{
    [Authored] string progressionSystemAddress = "";

    ProgressionSystem? progressionSystem;

    public string EssentialsLoadingMessage => "Loading Progression System";
    public string FinalLoadingMessage => "";

    public ProgressionSystem ProgressionSystem =>
        progressionSystem ?? throw new InvalidOperationException("ProgressionSystemService has not been initialised");

    IProgressionSystem IProgressionSystemService.ProgressionSystem => ProgressionSystem;

    /// <summary>A new copy each time, so it may be changed.</summary>
    public ProgressionDataStruct CurrentProgressPoint =>
        PointOf(saved => new(saved.StoryChapter, saved.ChapterToCompletedTaskBinaryStringDict.GetValueOrDefault(saved.StoryChapter, "")));

    /// <summary>The point up to which the player was paid. It is saved with the story.</summary>
    [NotAuthored]
    public ProgressionDataStruct LastKnownProgressPoint
    {
        get => PointOf(saved => new(saved.LastStoryChapter, saved.LastCompletedTasksStringThisChapter));
        set
        {
            foreach (var (branch, progress) in value.storyChapterProgression)
            {
                var saved = PlayerStory.Narrative.GetNarrativeBranchSaveData(branch);
                (saved.LastStoryChapter, saved.LastCompletedTasksStringThisChapter) = progress;
            }
        }
    }

    public bool HasRewardsOrUnlocksToGive
    {
        get
        {
            GetNewlyAcquiredRewardsAndUnlocks(out var rewards, out var unlocks);
            return rewards.Count + unlocks.Count > 0;
        }
    }

    public async Task InitEssentials()
    {
        if (progressionSystemAddress.Length == 0)
            throw new InvalidOperationException("progressionSystemAddress has not been assigned on ProgressionSystemService");
        progressionSystem = await VeyraAssets.LoadAssetAsync<ProgressionSystem>(progressionSystemAddress);
        EventManager.Listen<TaskCompletedEvent>(OnNarrativeTaskCompleted, this);
        EventManager.Listen<SplashScreen.SkippedIntro>(() => ClaimRewards().Forget(), this);
    }

    public Task InitFinal() => Task.CompletedTask;

    public Task<IReadOnlyList<ContentLocation>> GetPreDownloadAssetAddresses() =>
        ContentCatalogue.FindLocationsAsync(progressionSystemAddress);

    /// <summary>Reputation is paid, but has no card.</summary>
    public bool IsRewardHidden(Reward reward) => reward.Id == RewardsContainer.ReputationCode;

    public bool IsLockedStyle(string styleId) => ProgressionSystem.IsLockedStyle(styleId);

    public bool DoesTaskUnlockNewRewards(TaskNode task) => ProgressionSystem.DoesTaskUnlockNewRewards(task);

    public void MarkRewardsAsClaimed() => LastKnownProgressPoint = CurrentProgressPoint;

    public List<Reward> GetNewlyAcquiredRewards() =>
        ProgressionSystem.GetRewardsForProgressRange(LastKnownProgressPoint, CurrentProgressPoint);

    public List<Reward> GetNewlyAcquiredUnlocks() =>
        ProgressionSystem.GetUnlocksForProgressRange(LastKnownProgressPoint, CurrentProgressPoint);

    public void GetNewlyAcquiredRewardsAndUnlocks(out List<Reward> rewards, out List<Reward> unlocks) =>
        ProgressionSystem.FetchNarrativeProgressRewardsAndUnlocksForRange(
            LastKnownProgressPoint, CurrentProgressPoint, out rewards, out unlocks);

    /// <summary>Makes the server pay the newly acquired rewards.</summary>
    public async Task ClaimRewards()
    {
        using var hold = await PlayerStory.User.HoldSaves("Claim Progression Rewards");
        var (paidUpTo, rewards) = (LastKnownProgressPoint, GetNewlyAcquiredRewards().Combined());
        MarkRewardsAsClaimed();
        if (rewards.Count == 0) return;
        await PlayerStory.User.Pay("Entity-ClaimProgressionRewards",
            () => new() { ["rewards"] = JArray.FromObject(rewards), ["catalogVersion"] = PlayerStory.Server.CatalogVersion },
            [SaveKeys.Narrative], () => LastKnownProgressPoint = paidUpTo);
        EventManager.Fire(this,
            new ChapterCompleteRewardsClaimedEvent { CoinsEarned = rewards.Coins(), CreditsEarned = rewards.Credits() });
    }

    public async Task ClaimRewardsGeneric(string reason, bool saveNarrative, IReadOnlyCollection<Reward> rewards, string? claimKey)
    {
        if (rewards.Count == 0) return;
        var user = PlayerStory.User;
        Dictionary<string, object?> Arguments() =>
            new() { ["rewards"] = rewards, ["catalogVersion"] = PlayerStory.Server.CatalogVersion, ["reason"] = reason,
                ["claimKey"] = claimKey };

        user.EnableCachingSaveObjectVersions();
        try
        {
            // The answer replaces the generic data, including the flags that the running scene has set.
            if (!string.IsNullOrEmpty(claimKey)) await AsyncCall.TrySaveProgress(() => user.SaveGenericDataAsync(reason));
            await AsyncCall.TrySaveProgress(
            [
                () => saveNarrative ? user.SaveNarrativeDataAsync(reason) : Task.CompletedTask,
                () => user.RunGenericUpdateServerScript("Entity-ClaimRewards", Arguments()),
            ]);
        }
        finally { user.ClearSaveObjectVersionsCache(); }
        EventManager.Fire(this, new RewardsClaimedEvent { CoinsEarned = rewards.Coins(), CreditsEarned = rewards.Credits() });
    }

    static ProgressionDataStruct PointOf(Func<NarrativeBranchSaveDataContainer, StoryChapterProgression> read) => new()
    {
        storyChapterProgression =
            PayingBranches.ToDictionary(branch => branch, branch => read(PlayerStory.Narrative.GetNarrativeBranchSaveData(branch))),
        match3Level = PlayerStory.User.CoreData.Match3Level,
    };

    void OnNarrativeTaskCompleted()
    {
        if (HasRewardsOrUnlocksToGive) EventManager.Fire(this, new NarrativeRewardsReadyEvent());
    }
}
