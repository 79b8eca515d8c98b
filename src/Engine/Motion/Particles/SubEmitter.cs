namespace Engine;

/// <summary>Another system whose bursts go off where a particle is.</summary>
public sealed class SubEmitter
{
    public ParticleSystem System = null!;

    public SubEmitterMoment When = SubEmitterMoment.Death;
}
