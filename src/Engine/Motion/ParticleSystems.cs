namespace Engine;

/// <summary>Moves all live particles.</summary>
static class ParticleSystems
{
    public static void Step() { }
}
