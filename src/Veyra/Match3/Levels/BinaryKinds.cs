namespace Veyra.Match3;

/// <summary>Makes the objects whose class a binary level names. Only the game's own kinds are known.</summary>
static class BinaryKinds
{
    /// <param name="family">What they are called in messages.</param>
    public static T Create<T>(string className, string family) where T : class
    {
        var kind = TypeCatalogue.Types.FirstOrDefault(type => type.FullName == className)
            ?? throw new InvalidDataException($"Unable to find {family} type {className}");
        if (kind.IsAbstract || !typeof(T).IsAssignableFrom(kind)) throw new InvalidDataException($"Unable to create {family} of type {className}");
        return (T)Activator.CreateInstance(kind, nonPublic: true)!;
    }
}
