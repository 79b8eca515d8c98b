namespace Engine;

/// <summary>Moves all live particles, in the order in which their systems woke.</summary>
static class ParticleSystems
{
    static readonly FrameList all = new();

    public static void Add(ParticleSystem system) => all.Add(system, 0);

    public static void Step() => all.Run(static system => ((ParticleSystem)system).Step(), onlyStarted: false);

    public static void Reset() => all.Clear();
}
