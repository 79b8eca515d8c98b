using Larkspur.GameFramework;
using Veyra.Ads;
using Veyra.Core;
using Veyra.LiveEvents;
using Veyra.Scripts;
using static Veyra.Match3.LevelServices;

namespace Veyra.Match3;

/// <summary>What scripts can read about levels: <c>api.match3</c>.</summary>
public sealed class Match3EmbeddedScriptInterface : IEmbeddedScriptInterface
{
    public string InterfaceName => "match3";

    public int CurrentlyActiveMatch3Level => LevelFlow.CurrentLevelIndex;

    public int NextMatch3Level => CurrentlyActiveMatch3Level + 1;

    public int MaxMatch3Level => VeyraServerSettings.Settings.MaxMatch3Level;

    public bool EndlessModeUnlocked => Endless.EndlessModeUnlocked;

    public bool StartedEndlessMode => Endless.StartedEndlessMode;

    public bool CompetitionOver => Service.TryGet<EndlessModeService>() is { IsInCompetition: true, IsEventOver: true };

    public bool RewardDoublerEnabled => LevelFlow.RewardDoublerEnabled;

    public bool RewardDoublerAdReady => Service.Get<IVeyraAdsService>().RewardAdReady(AdPlacement.Match3DoubleReward);

    public int RewardDoublerRequiredLevel => LevelSettings.RewardDoublerRequiredLevel;
}
