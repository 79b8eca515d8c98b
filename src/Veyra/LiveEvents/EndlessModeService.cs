using System.Globalization;
using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;

namespace Veyra.LiveEvents;

/// <summary>What follows the last level: a weekly competition in small groups, played in endless levels.</summary>
[DependsOn(typeof(ServerService))]
public sealed partial class EndlessModeService : IServiceStandard
{
    const string Competition = "Competition";

    /// <param name="leaderboardEntries">Best first.</param>
    public sealed record CompetitionLeaderboardData(
        CompetitionLeaderboardData.Entry[] leaderboardEntries, string? fetchGroupID, DateTime fetchTimestamp)
    {
        public sealed record Entry(string name, int score, string playerID);
    }

    bool initialised;

    /// <summary>Cached, as countdowns need the end in every frame.</summary>
    (string Group, DateTime Time) knownEnd = ("", default);

    public bool EndlessModeFeatureEnabled => initialised && FeatureToggles.EndlessModeEnabled && Settings.EndlessModeEnabled;

    /// <summary>Only past the last level: before it, a story level would be played as an endless one, and pay no star.</summary>
    public bool EndlessModeUnlocked => EndlessModeFeatureEnabled && CoreData.Match3Level > VeyraServerSettings.Settings.MaxMatch3Level;

    /// <summary>The competition's end, "#" and the group's number; empty outside a competition.</summary>
    public string CurrentGroup => CoreData.CompetitionGroupID ?? "";

    public bool IsInCompetition => CurrentGroup.Length > 0;

    /// <summary>The minimum date outside a competition.</summary>
    public DateTime CompetitionEndTime
    {
        get
        {
            if (knownEnd.Group != CurrentGroup) knownEnd = (CurrentGroup, EndOf(CurrentGroup));
            return knownEnd.Time;
        }
    }

    public bool IsEventOver => Now >= CompetitionEndTime;

    /// <summary>The player's medals in this competition.</summary>
    public int CompetitionScore => CoreData.CompetitionPoints;

    /// <summary>As last fetched.</summary>
    public CompetitionLeaderboardData? CompetitionLeaderboard { get; private set; }

    /// <summary>On the leaderboard as last fetched, from 0; -1 if it doesn't list the player.</summary>
    public int PlayerRank => Array.FindIndex(CompetitionLeaderboard?.leaderboardEntries ?? [], entry => entry.playerID == PlayerId);

    /// <summary>Whether it was fetched recently.</summary>
    bool IsLeaderboardFresh => CompetitionLeaderboard is { } known && known.fetchGroupID == CurrentGroup
        && (Now - known.fetchTimestamp).TotalSeconds < Settings.CompetitionLeaderboardRefreshCooldown;

    static string PlayerId => ServerService.User.UserData.UserTitleId;

    static EndlessModeSettings Settings => VeyraServerSettings.Settings.EndlessModeSettings;

    static UserCoreData CoreData => ServerService.User.CoreData;

    static DateTime Now => ServerService.Server.ServerTimeUTCNow;

    public void InitEssentials()
    {
        User.CustomUpdaterCallbacks["competitionLeaderboard"] =
            answer => CompetitionLeaderboard = answer.ToObject<CompetitionLeaderboardData>();
        ServerService.OnReFetch += () =>
        {
            CompetitionLeaderboard = null;
            return Task.CompletedTask;
        };
        initialised = true;
    }

    public void InitFinal() { }

    /// <summary>Asks to join this week's competition. In its last minutes the server lets nobody in.</summary>
    public Task InitializeCompetitionMode() => CloudFunction.Run("Entity-JoinCompetition");

    /// <param name="force">Fetches it even if that was done recently.</param>
    public async Task<CompetitionLeaderboardData?> RefreshLeaderboard(bool force = false)
    {
        if (IsInCompetition && (force || !IsLeaderboardFresh)) await AsyncCall.Try(FetchLeaderboard());
        return CompetitionLeaderboard;
    }

    /// <summary>Like <see cref="RefreshLeaderboard"/>, but in the background: the player isn't told of a failure.</summary>
    public void RefreshLeaderboardQuietly()
    {
        if (IsInCompetition && !IsLeaderboardFresh) AsyncCall.IgnoreAsyncCall(FetchLeaderboard(), logExceptionAsWarning: true);
    }

    /// <param name="rank">From 0.</param>
    /// <returns>The id of a bundle; empty for a rank that wins nothing.</returns>
    public string GetRewardFromRank(int rank)
    {
        var events = VeyraServerSettings.Settings.ProgressionEventSettings.ProgressionEvents;
        var tiers = events.FirstOrDefault(one => one.EventArchetypeGroup == Competition)?.ProgressionEventTiers;
        return rank < 0 ? "" : tiers?.Find(tier => tier.RequiredLevelPoints >= rank)?.BundleId ?? "";
    }

    /// <summary>Claims the prize of a finished competition, and leaves its group. The leaderboard keeps its final state.</summary>
    public async Task ClaimCompetitionRewards()
    {
        // The final ranking is available only while the player is still in the group.
        await CloudFunction.Run("Entity-GetCompetitionLeaderboard", loadingScreen: AsyncCall.LoadingScreenType.None);
        int rank = PlayerRank;
        await CloudFunction.Run("Entity-ClaimCompetitionRewards", loadingScreen: AsyncCall.LoadingScreenType.None);
        EventManager.Fire(this, new ProgressionEventClaimedRewards
        {
            eventID = Competition, claimedRewardID = rank, claimedRewardItemID = GetRewardFromRank(rank), rewardTrackID = "Standard",
        });
    }

    static Task FetchLeaderboard() => ServerService.User.RunGenericUpdateServerScript("Entity-GetCompetitionLeaderboard");

    static DateTime EndOf(string group)
    {
        const DateTimeStyles AsUtc = DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal;
        return DateTime.TryParse(group.Split('#')[0], CultureInfo.InvariantCulture, AsUtc, out var end) ? end : default;
    }
}
