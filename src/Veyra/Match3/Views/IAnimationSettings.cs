namespace Veyra.Match3;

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
    int ToFrameTime(float _seconds);
}
