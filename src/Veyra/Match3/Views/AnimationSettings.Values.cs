namespace Veyra.Match3;

partial class AnimationSettings : IAnimationSettings
{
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

    public int ToFrameTime(float _seconds)
    {
        if (_seconds == 0) return 0;
        // While game time stands still, a frame is taken to be as long as usual.
        float frameTime = Clock.DeltaTime > 0 ? Clock.DeltaTime : UsualFrameTime;
        return Math.Max(1, (int)MathF.Round(_seconds * (1 / frameTime)));
    }
}
