namespace Veyra.Match3;

partial class BaseSpawnerArchetype
{
    /// <summary>One thing that a spawner may make.</summary>
    public readonly record struct PossibleFactoryContainer(BaseFactory factory, string[]? parameters = null);
}
