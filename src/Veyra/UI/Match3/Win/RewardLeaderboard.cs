using Larkspur.Widgets;
using static Veyra.Match3.LevelServices;

namespace Veyra.UI;

/// <summary>After an endless level: the medals fly to the player's plate on the leaderboard, which then slides to its new rank.</summary>
public sealed class RewardLeaderboard : Component
{
    [Authored] UIEndlessLeaderboard leaderboard = null!;
    [Authored] UI_TimerDisplay eventEndTimer = null!;
    [Authored] FlyoutParticles medalParticles = new();

    /// <summary>If the board can't be loaded it stays empty, and the player can go on all the same.</summary>
    public async Task RunLeaderboardAnimation(int startMedals, int newMedals, CancellationToken cancel)
    {
        Object.SetActive(true);
        eventEndTimer.SetEndTime(Endless.CompetitionEndTime);
        leaderboard.ResetLeaderboard();
        leaderboard.ShowLoading();
        try
        {
            await Endless.RefreshLeaderboard(force: true);
            leaderboard.SetPlayerScoreOverride(startMedals);
            await leaderboard.Initialise(forceUseCache: true, cancel);
            await FlyMedals(startMedals, newMedals - startMedals, cancel);
            leaderboard.ResetPlayerScoreOverride();
            await leaderboard.PlayRankAnimation(cancel);
        }
        catch (Exception error) when (error is not OperationCanceledException) { EngineLog.Exception(error, this); }
        finally { leaderboard.StopLoading(); }
    }

    Task FlyMedals(int before, int gained, CancellationToken cancel)
    {
        if (gained <= 0 || !leaderboard.PlayerCard.Object.ActiveSelf) return Task.CompletedTask;
        medalParticles.MaxParticles = gained;
        medalParticles.EndTarget = leaderboard.PlayerCard.PlayerMedalLocation;
        medalParticles.OnParticlesDestroyed = (arrived, _) => leaderboard.SetPlayerScoreOverride(before + arrived);
        return medalParticles.SpawnFlyoutParticles(gained, cancellationToken: cancel);
    }
}
