namespace Veyra.Sound;

/// <summary>What the player feels in the hand.</summary>
public enum HapticPattern { Emphasis, Success, LightImpact, MediumImpact, HeavyImpact }
