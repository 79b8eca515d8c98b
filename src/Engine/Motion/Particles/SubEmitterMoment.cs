namespace Engine;

/// <summary>When a particle sets off a sub-emitter; <see cref="Manual"/> leaves it to <see cref="ParticleSystem.TriggerSubEmitter"/>.</summary>
public enum SubEmitterMoment { Birth, Death, Manual }
