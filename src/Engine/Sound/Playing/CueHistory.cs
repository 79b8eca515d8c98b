namespace Engine;

/// <summary>When a sound was last played, and with which take.</summary>
sealed class CueHistory
{
    public double LastPlayed = double.NegativeInfinity;
    public int Take;
}
