namespace Engine;

/// <summary>Many particles at one moment of a system's time.</summary>
public sealed class ParticleBurst
{
    /// <summary>Seconds after the system began to play.</summary>
    public float Time;

    public NumberRange Count = 10;
}
