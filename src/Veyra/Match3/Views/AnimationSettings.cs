namespace Veyra.Match3;

/// <summary>All timings of the match-3 board, in seconds, and the shapes of its movements.</summary>
public partial class AnimationSettings : SettingsAsset
{
    /// <summary>How long the player thinks before a hint comes.</summary>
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

    /// <summary>The way back of a swap that was refused.</summary>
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
}
