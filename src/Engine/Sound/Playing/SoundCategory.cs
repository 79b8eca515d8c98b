namespace Engine;

/// <summary>What the player sets the volume of.</summary>
public enum SoundCategory { Effects, Music }
