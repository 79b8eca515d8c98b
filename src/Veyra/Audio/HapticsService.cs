using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Events;

namespace Veyra.Sound;

/// <summary>Haptic feedback for what happens on the board, on devices with a <see cref="Player"/>.</summary>
public sealed class HapticsService : IHapticsService, IServiceStandard
{
    const string PreferenceKey = "_HapticsEnabled";

    /// <summary>Plays a pattern at a strength from 0 to 1. Null on desktops.</summary>
    public Action<HapticPattern, float>? Player { get; set; }

    public bool HapticsEnabled
    {
        get => Player != null && Preferences.GetInt(PreferenceKey, 1) == 1;
        set => Preferences.SetInt(PreferenceKey, value ? 1 : 0);
    }

    public void ToggleHaptics() => HapticsEnabled = !HapticsEnabled;

    public void InitEssentials()
    {
        // The longer the streak, the stronger.
        EventManager.Listen<TileMatchEvent>(
            (_, match) => Play(HapticPattern.Emphasis, 0.3f + 0.7f * Math.Min(match.CurrentMatchStreak, 5) / 5));
        PlayOn<HomingBombFiredEvent>(HapticPattern.LightImpact);
        PlayOn<RainbowBombTargetEvent>(HapticPattern.LightImpact);
        PlayOn<EORCashIncrementedEvent>(HapticPattern.LightImpact);
        PlayOn<RocketFiredEvent>(HapticPattern.MediumImpact);
        PlayOn<HomingBombLandedEvent>(HapticPattern.MediumImpact);
        PlayOn<GoalCounterUpdatedEvent>(HapticPattern.MediumImpact);
        PlayOn<BombComboExplodeEvent>(HapticPattern.HeavyImpact);
        PlayOn<RainbowBombExplodedEvent>(HapticPattern.HeavyImpact);
        PlayOn<DoubleRainbowBombFiredEvent>(HapticPattern.HeavyImpact);
        PlayOn<M3_Play_BoosterBoardTapEvent>(HapticPattern.HeavyImpact);
        PlayOn<M3_Play_BoosterAppliedEvent>(HapticPattern.HeavyImpact);
        PlayOn<StarSpendFlyoutEvent>(HapticPattern.HeavyImpact);
        PlayOn<RainbowBombFiredEvent>(HapticPattern.Success);
    }

    public void InitFinal() { }

    void PlayOn<EventType>(HapticPattern pattern) where EventType : struct => EventManager.Listen<EventType>(() => Play(pattern, 1));

    void Play(HapticPattern pattern, float strength)
    {
        if (HapticsEnabled) Player!(pattern, strength);
    }
}

public interface IHapticsService : IService
{
    /// <summary>Whether haptics are on: the device supports them, and the player wants them.</summary>
    bool HapticsEnabled { get; set; }

    void ToggleHaptics();
}

/// <summary>The kinds of haptic feedback.</summary>
public enum HapticPattern { Emphasis, Success, LightImpact, MediumImpact, HeavyImpact }
