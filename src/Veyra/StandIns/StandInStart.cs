using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Events;
using Veyra.Match3;

namespace Veyra.Framework;

/// <summary>
/// A stand-in on the first screen: tells the level that the player has reached. This device remembers it until there is a player
/// record. Goes with <see cref="StandInModes"/>.
/// </summary>
public sealed class StandInStart : Component
{
    const string ReachedLevelKey = "StandIn_ReachedLevel";

    [Authored] UILocLabelBase levelName = null!;

    static Match3Service Match3 => Service.Get<Match3Service>();

    protected override void Awake()
    {
        EventManager.Listen<LevelStartedEvent>((_, _) => Remember(Match3.Match3Level), this);
        // The bonus begins once a level is won: whoever closes the game from here on keeps the win.
        EventManager.Listen<EORStartedEvent>((_, _) => Remember(Match3.Match3Level + 1), this);
    }

    protected override void OnEnable()
    {
        if (Service.TryGet<Match3Service>() is not { } match3) return;
        match3.Match3Level = Math.Max(match3.Match3Level, Preferences.GetInt(ReachedLevelKey, 1));
        while (match3.Match3Level > 1 && !ContentCatalogue.Has<Match3Level>($"level_{match3.Match3Level}")) match3.Match3Level--;
        Remember(match3.Match3Level);
        levelName.Set(new LocID("Level"), [new LocSubstring(match3.Match3Level.ToString())]);
    }

    static void Remember(int level) => Preferences.SetInt(ReachedLevelKey, level);
}
