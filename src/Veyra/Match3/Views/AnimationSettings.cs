namespace Veyra.Match3;

/// <summary>All timings of the match-3 board, in seconds, and its easing curves.</summary>
public class AnimationSettings : SettingsAsset, IAnimationSettings
{
    /// <summary>How long the player hesitates before a hint appears.</summary>
    [Authored] internal float aiHintTime = 2;
    [Authored] internal float aiHintAnimationTime = 1;
    [Authored] internal AnimationCurve hintAnimationCurve = new(new CurveKey(0, 0), new CurveKey(1, 1));
    [Authored] internal AnimationCurve spawnedEasing = AnimationCurve.Linear(0, 0, 1, 1);
    [Authored] internal AnimationCurve destroyedEasing = AnimationCurve.Linear(0, 0, 1, 1);
    [Authored] internal float destroyDuration = 0.5f;
    [Authored] internal float destroyGemShatterPFXDelay = 0.35f;
    [Authored] internal float matchedDuration = 0.5f;
    [Authored] internal float matchedGemShatterPFXDelay = 0.4f;
    [Authored] internal float spawnDuration = 0.5f;
    [Authored] internal float boosterSpawnDelay = 0.5f;
    [Authored] internal float boosterSpawnDuration = 0.5f;
    [Authored] internal float tileMergeDuration = 0.5f;
    [Authored] internal GoalFlyoutAnimationSettings goalFlyoutAnimationSettings = new();
    [Authored] internal float doubleTapTime = 0.4f;
    [Authored] internal float swapTime = 0.125f;

    /// <summary>For the way back of a rejected swap.</summary>
    [Authored] internal float swapBackTime = 0.125f;
    [Authored] internal float shuffleTime = 1;
    [Authored] internal float panToNextSectionTime = 1;
    [Authored] internal float panToNextSectionDelay = 1;
    [Authored] internal float spawnFallVelocity = 4;
    [Authored] internal float fallAcceleration = 0.5f;
    [Authored] internal float maxFallSpeed = 10;
    [Authored] internal float landSquishDuration;
    [Authored] internal float landSquishStrength;
    [Authored] internal float landBounceDuration;
    [Authored] internal float landBounceStrength;
    [Authored] internal int landBounceVibrato = 6;
    [Authored] internal float landBounceElasticity = 1;
    /// <summary>Seconds from one ring of a blast to the next.</summary>
    [Authored] internal float radiusBombSpreadSpeed = 0.1f;
    [Authored] internal float rowBombDelay = 0.6f;
    /// <summary>Seconds from one square of a rocket's row to the next.</summary>
    [Authored] internal float rowBombSpreadSpeed = 0.05f;
    [Authored] internal float rowBombSpreadAnimationSpeed = 30;
    [Authored] internal float largeBombComboRowDelay = 0.2f;
    [Authored] internal float largeBombWindUpTime = 0.4f;
    [Authored] internal float homingBombTime;
    [Authored] internal float homingBombExplodeAnimTime;
    [Authored] internal float homingBombPfxTime;
    [Authored] internal float rainbowComboReplaceTime;
    [Authored] internal float rainbowTransitionTime = 1;
    [Authored] internal float rainbowComboFireTime;
    [Authored] internal float rainbowBombExplodeTime = 0.8f;
    [Authored] internal float lockedTileUnfreezeTime = 0.1f;
    [Authored] internal float eorReplaceTime;
    [Authored] internal float maxEORReplaceTimePerTile;
    [Authored] internal float eorEndDelay;
    [Authored] internal float conveyorBeltMoveTime;

    const float UsualFrameTime = 1 / 60f;

    public float AIHintTime => aiHintTime;

    public float AIHintAnimationTime => aiHintAnimationTime;

    public AnimationCurve HintAnimationCurve => hintAnimationCurve;

    public AnimationCurve SpawnedEasing => spawnedEasing;

    public AnimationCurve DestroyedEasing => destroyedEasing;

    public float DestroyDuration => destroyDuration;

    public float DestroyGemShatterPFXDelay => destroyGemShatterPFXDelay;

    public float MatchedDuration => matchedDuration;

    public float MatchedGemShatterPFXDelay => matchedGemShatterPFXDelay;

    public float SpawnDuration => spawnDuration;

    public float BoosterSpawnDelay => boosterSpawnDelay;

    public float BoosterSpawnDuration => boosterSpawnDuration;

    public float TileMergeDuration => tileMergeDuration;

    public GoalFlyoutAnimationSettings GoalFlyoutAnimationSettings => goalFlyoutAnimationSettings;

    public float DoubleTapTime => doubleTapTime;

    public float SwapTime => swapTime;

    public float SwapBackTime => swapBackTime;

    public float ShuffleTime => shuffleTime;

    public float PanToNextSectionTime => panToNextSectionTime;

    public float PanToNextSectionDelay => panToNextSectionDelay;

    public float SpawnFallVelocity => spawnFallVelocity;

    public float FallAcceleration => fallAcceleration;

    public float MaxFallSpeed => maxFallSpeed;

    public float LandSquishDuration => landSquishDuration;

    public float LandSquishStrength => landSquishStrength;

    public float LandBounceDuration => landBounceDuration;

    public float LandBounceStrength => landBounceStrength;

    public int LandBounceVibrato => landBounceVibrato;

    public float LandBounceElasticity => landBounceElasticity;

    public float RadiusBombSpreadSpeed => radiusBombSpreadSpeed;

    public float RowBombDelay => rowBombDelay;

    public float RowBombDamageSpreadSpeed => rowBombSpreadSpeed;

    public float RowBombSpreadAnimationSpeed => rowBombSpreadAnimationSpeed;

    public float LargeBombComboRowDelay => largeBombComboRowDelay;

    public float LargeBombWindUpTime => largeBombWindUpTime;

    public float HomingBombTime => homingBombTime;

    public float HomingBombExplodeAnimTime => homingBombExplodeAnimTime;

    public float HomingBombPfxTime => homingBombPfxTime;

    public float RainbowComboReplaceTime => rainbowComboReplaceTime;

    public float RainbowTransitionTime => rainbowTransitionTime;

    public float RainbowComboFireTime => rainbowComboFireTime;

    public float RainbowBombExplodeTime => rainbowBombExplodeTime;

    public float LockedTileUnfreezeTime => lockedTileUnfreezeTime;

    public float EORReplaceTime => eorReplaceTime;

    public float MaxEORReplaceTimePerTile => maxEORReplaceTimePerTile;

    public float EOREndDelay => eorEndDelay;

    public float ConveyorBeltMoveTime => conveyorBeltMoveTime;

    public int ToFrameTime(float seconds)
    {
        if (seconds == 0) return 0;
        // While game time is paused, assumes the usual frame time.
        float frameTime = Clock.DeltaTime > 0 ? Clock.DeltaTime : UsualFrameTime;
        return Math.Max(1, (int)MathF.Round(seconds * (1 / frameTime)));
    }
}

/// <summary>The timings that the rules of the board read, in seconds.</summary>
public interface IAnimationSettings
{
    float AIHintTime { get; }
    float RadiusBombSpreadSpeed { get; }
    float RowBombDamageSpreadSpeed { get; }
    float LargeBombComboRowDelay { get; }
    float RainbowComboReplaceTime { get; }
    float RainbowTransitionTime { get; }
    float RainbowComboFireTime { get; }
    float DestroyGemShatterPFXDelay { get; }
    float MatchedGemShatterPFXDelay { get; }
    float LockedTileUnfreezeTime { get; }
    float HomingBombExplodeAnimTime { get; }
    float HomingBombPfxTime { get; }
    float EORReplaceTime { get; }
    float MaxEORReplaceTimePerTile { get; }
    float PanToNextSectionDelay { get; }
    float PanToNextSectionTime { get; }

    /// <summary>How many frames a delay lasts: 0 for 0 seconds, else at least 1.</summary>
    int ToFrameTime(float seconds);
}

/// <summary>How a collected piece flies to its goal's icon.</summary>
public sealed class GoalFlyoutAnimationSettings
{
    /// <summary>In seconds.</summary>
    public float MinFlyoutTime = 0.8f;
    public float MaxFlyoutTime = 1;

    /// <summary>How far it first pops up.</summary>
    public float MaxPopUpDistance = 1;
    public float MinPopUpDistance = 0.5f;

    /// <summary>How far the path curves to the side.</summary>
    public float MaxArcLength = 1;

    /// <summary>In degrees, over the whole flight.</summary>
    public float MaxRotation = 90;

    /// <summary>How long it shrinks at the end, in seconds.</summary>
    public float ScaleDownTime = 0.1f;
    public float MinScale = 0.5f;

    public float MoveToIconEaseInPower = 5;
}
