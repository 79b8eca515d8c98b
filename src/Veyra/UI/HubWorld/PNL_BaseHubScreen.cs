using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Core;
using Veyra.LiveEvents;
using Veyra.Scripts;
using Veyra.Server;
using Veyra.TaskSystem;

namespace Veyra.UI;

/// <summary>A screen of the player's home from which a level can be started.</summary>
public abstract class PNL_BaseHubScreen : UIPanel_Validated
{
    [Authored] protected HubPlayButton playButton = null!;

    public void UpdateMatch3Button() => playButton.Refresh();

    public void UpdateMatch3PulseButton() =>
        playButton.Pulses = HubPlayButton.IsOnlyWayOn && EmbeddedScriptService.ExecuteCustom<bool>("PulseMatch3Button");
}

/// <summary>
/// The button to the next level. During a competition it shows the player's place, once known, and the time left, and opens the
/// leaderboard.
/// </summary>
public sealed class HubPlayButton : Component
{
    const float PulseSeconds = 1.4f, PulseGrowth = 0.035f;

    static readonly LocID levelText = -711333211;

    [Authored] SceneObject match3Parent = null!, endlessModeParent = null!, lockedContainer = null!;
    [Authored] UILocLabelBase levelLabel = null!, endlessModeRank = null!;
    [Authored] UI_TimerDisplay endlessModeTimer = null!;

    /// <summary>The glow behind the button while it is the only way forward.</summary>
    [Authored] SceneObject ctaState = null!;

    EndlessModeService.CompetitionLeaderboardData? shownLeaderboard;

    [NotAuthored] public bool Pulses { get; set; }

    internal static bool HasLevelsLeft => ServerService.User.CurrentMatch3Level <= VeyraServerSettings.Settings.MaxMatch3Level;

    internal static bool IsOnlyWayOn => HasLevelsLeft && !UI_StoryButton.IsReady;

    static EndlessModeService Endless => Service.Get<EndlessModeService>();

    public void UI_CompetitionButtonClicked() => PNL_Hub.HubInstance.UI_CompetitionButtonClicked();

    public void Refresh()
    {
        bool competes = Endless.IsInCompetition;
        match3Parent.SetActive(!competes);
        endlessModeParent.SetActive(competes);
        lockedContainer.SetActive(!HasLevelsLeft);
        ctaState.SetActive(IsOnlyWayOn);
        levelLabel.Set(HasLevelsLeft ? levelText : "ComingSoon", [$"{ServerService.User.CurrentMatch3Level}"]);
        shownLeaderboard = Endless.CompetitionLeaderboard;
        if (!competes) return;
        endlessModeTimer.SetEndTime(Endless.CompetitionEndTime);
        var entries = shownLeaderboard?.leaderboardEntries ?? [];
        int place = Array.FindIndex(entries, entry => entry.playerID == ServerService.User.UserData.UserTitleId);
        endlessModeRank.Transform.Parent!.Object.SetActive(place >= 0);
        endlessModeRank.SetTextDirectly($"{place + 1}");
    }

    protected override void Update()
    {
        if (ServerService.UserLoggedIn && !ReferenceEquals(shownLeaderboard, Endless.CompetitionLeaderboard)) Refresh();
        float swell = Pulses ? 0.5f - 0.5f * MathF.Cos((float)(Clock.Time % PulseSeconds) / PulseSeconds * MathF.Tau) : 0;
        Transform.LocalScale = new(1 + PulseGrowth * swell);
    }
}
