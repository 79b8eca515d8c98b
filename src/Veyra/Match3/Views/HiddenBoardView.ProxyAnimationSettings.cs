namespace Veyra.Match3;

partial class HiddenBoardView
{
    /// <summary>Timings of a board without a view: nothing takes any time.</summary>
    public sealed class ProxyAnimationSettings : IAnimationSettings
    {
        public float AIHintTime => 0;
        public float RadiusBombSpreadSpeed => 0;
        public float RowBombDamageSpreadSpeed => 0;
        public float LargeBombComboRowDelay => 0;
        public float RainbowComboReplaceTime => 0;
        public float RainbowTransitionTime => 0;
        public float RainbowComboFireTime => 0;
        public float DestroyGemShatterPFXDelay => 0;
        public float MatchedGemShatterPFXDelay => 0;
        public float LockedTileUnfreezeTime => 0;
        public float HomingBombExplodeAnimTime => 0;
        public float HomingBombPfxTime => 0;
        public float EORReplaceTime => 0;
        public float MaxEORReplaceTimePerTile => 0;
        public float PanToNextSectionDelay => 0;
        public float PanToNextSectionTime => 0;

        public int ToFrameTime(float _seconds) => 0;
    }
}
