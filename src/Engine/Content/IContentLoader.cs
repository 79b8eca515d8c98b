namespace Engine;

/// <summary>
/// Makes one kind of content from its file: pictures, sounds, templates … To add a kind, write a class that implements this
/// and has a constructor without parameters; the catalogue of types finds it. Use <see cref="ContentLoader{T}"/> as a base.
/// </summary>
public interface IContentLoader
{
    /// <summary>What it makes. Whoever asks for this class, one above or one below it, is served by this loader.</summary>
    Type ContentType { get; }

    /// <summary>File endings that it reads, with their point, most wanted first.</summary>
    IReadOnlyList<string> Endings { get; }

    /// <summary>Whether it may run on another thread while the game goes on; true only when it touches no scene object.</summary>
    bool LoadsInBackground { get; }

    /// <exception cref="ContentException">The file has a fault.</exception>
    object Load(ContentFile file, Type asked);

    /// <summary>Frees what content holds when its last user has released it.</summary>
    void Unload(object content);
}
