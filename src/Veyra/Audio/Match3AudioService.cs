using Larkspur.Events;
using Veyra.Core;
using Veyra.Events;

namespace Veyra.Sound;

/// <summary>The sounds of a level, from the board's first tile to the last coin.</summary>
public sealed class Match3AudioService : AudioListenerService
{
    // Longer streaks and stronger praise repeat the last one.
    static readonly string[] matchSounds = ["Match1", "Match2", "Match3", "Match4", "Match5"];
    static readonly string[] praiseSounds = ["Combo1", "Combo2", "Combo3", "Combo4", "Combo5"];

    protected override void ListenToEvents()
    {
        ListenToLevel();
        ListenToBombs();
        ListenToBoosters();

        PlayOn<TileLandedEvent>("TileLand");
        PlayOn<TileShiftPositionEvent>("TileSwap");
        PlayOn<AssistTileTriggerEvent>("AssistTileTriggerEvent");
        EventManager.Listen<TileMatchEvent>((_, match) => PlayStep(matchSounds, match.CurrentMatchStreak));
        EventManager.Listen<Match3CalloutShownEvent>((_, callout) => PlayStep(praiseSounds, callout.IntensityLevel));
        EventManager.Listen<Au_Match3TileBaseEvent>((_, cue) => Audio.Play($"{cue.itemId}_{cue.action}"));
        EventManager.Listen<StarSpendFlyoutEvent>((_, flight) => Audio.Play($"StarSpendFlyout_{flight.StarPFXCount}"));
    }

    static void ListenToLevel()
    {
        PlayOn<StartNextLevel>("LevelStarted");
        PlayOn<LevelBoardCreatedEvent>("LevelBoardCreated");
        EventManager.Listen<LevelBoardCreatedEvent>(() => Audio.PlayMusic("Music_Level"));
        PlayOn<LevelCompleteEvent>("LevelComplete");
        PlayOn<EORStartedEvent>("EORWin");
        PlayOn<EORSuccessCalloutShownEvent>("EORSuccessCallout");
        PlayOn<EORCashTickEvent>("Cash_Tick");
        PlayOn<LevelBoardDestroyedEvent>("LevelBoardDestroyed");
    }

    static void ListenToBombs()
    {
        PlayOn<BombPrependEvent>("BombPrepend");
        PlayOn<RocketFiredEvent>("RocketFired");
        PlayOn<QuadRocketFiredEvent>("QuadRocketFired");
        PlayOn<TripleRocketFiredEvent>("TripleRocketFired");
        PlayOn<HomingBombFiredEvent>("HomingBombFired");
        PlayOn<HomingBombLandedEvent>("HomingBombLanded");
        PlayOn<LargeBombFiredEvent>("LargeBombFired");
        PlayOn<HugeBombFiredEvent>("HugeBombFired");
        PlayOn<RainbowBombFiredEvent>("RainbowBombFired");
        PlayOn<RainbowBombTargetEvent>("RainbowBombTarget");
        PlayOn<RainbowBombExplodedEvent>("RainbowBombExploded");
        PlayOn<DoubleRainbowBombFiredEvent>("DoubleRainbowBombFired");
    }

    static void ListenToBoosters()
    {
        EventManager.Listen<M3_Play_BoosterBoardTapEvent>((_, tap) => PlayBooster(tap.BoosterType, "Assign"));
        EventManager.Listen<M3_Play_BoosterAppliedEvent>((_, applied) => PlayBooster(applied.BoosterType, "Applied"));
    }

    static void PlayBooster(BoosterType booster, string moment)
    {
        string? name = booster switch
        {
            BoosterType.Stapler => "Stapler",
            BoosterType.SpiralBomb => "Spiral",
            BoosterType.Wildcard => "WildCard",
            _ => null,          // the others are used before a level
        };
        if (name != null) Audio.Play($"SFX_{name}{moment}");
    }

    static void PlayStep(string[] sounds, int step) => Audio.Play(sounds[Math.Clamp(step, 1, sounds.Length) - 1]);
}
