using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.LiveEvents;
using Veyra.Server;
using Veyra.Tutorial;

namespace Veyra.Match3;

/// <summary>Short names for the services and values that levels and their screens use all the time.</summary>
static class LevelServices
{
    public static Match3Service LevelFlow => Service.Get<Match3Service>();

    public static Match3LevelService Levels => Service.Get<Match3LevelService>();

    public static Match3BoosterService BoosterService => Service.Get<Match3BoosterService>();

    public static Match3EffectsService Effects => Service.Get<Match3EffectsService>();

    public static User Player => ServerService.User;

    public static EndlessModeService Endless => Service.Get<EndlessModeService>();

    public static ProgressionEventService EventService => Service.Get<ProgressionEventService>();

    public static FTUEService Lessons => Service.Get<FTUEService>();

    public static UIPanelService Panels => Service.Get<UIPanelService>();

    public static ILoadingTransitionService Transitions => Service.Get<ILoadingTransitionService>();

    public static Match3Settings LevelSettings => VeyraServerSettings.Settings.Match3Settings;

    public static bool IsEndless => Endless.StartedEndlessMode;

    /// <summary>The next story level.</summary>
    public static int StoryLevel => Player.CoreData.Match3Level;

    /// <summary>The level number shown to the player. Endless levels count from 1 again.</summary>
    public static int LevelNumber => IsEndless ? Player.CoreData.EndlessMatch3Level : StoryLevel;

    public static Match3Level.Match3LevelDifficulty Difficulty => Levels.CurrentLevel?.Difficulty ?? default;

    /// <summary>How much each gem of this level, and winning it, counts in live events.</summary>
    public static int EventMultiplier =>
        VeyraServerSettings.Settings.ProgressionEventSettings.GetDifficultyMultiplier((int)Difficulty, IsEndless);

    public static RemoteConfigValue? RemoteValue(string key) =>
        Service.TryGet<IRemoteConfigService>() is { } remote && remote.ConfigValues.TryGetValue(key, out var value) ? value : null;

    public static bool IsSwitchedOn(string remoteKey) => RemoteValue(remoteKey)?.BooleanValue ?? false;
}
