namespace Engine;

/// <summary>
/// Makes one kind of content from its file: pictures, sounds, templates … To add a kind, write a class that implements this
/// and has a constructor without parameters; the catalogue of types finds it. Use <see cref="ContentLoader{T}"/> as a base.
/// </summary>
public interface IContentLoader
{
    /// <summary>What it makes. Whoever asks for this class, one above or one below it, is served by this loader.</summary>
    Type ContentType { get; }

    /// <summary>
    /// File endings that it reads, with their point. The longest ending that fits a file decides: "a.animator.xml" belongs to
    /// a loader of ".animator.xml" rather than to one of ".xml". Either way its address ends before the ending.
    /// </summary>
    IReadOnlyList<string> Endings { get; }

    /// <summary>Whether it may run on another thread while the game goes on: true only when it loads no other content and touches no scene object.</summary>
    bool LoadsInBackground => false;

    /// <summary>Names of the things in one file that have addresses of their own: "settings/tiles/Red" is Red in settings/tiles.json.</summary>
    IEnumerable<string> PartsOf(ContentFile file) => [];

    /// <exception cref="ContentException">The file has a fault.</exception>
    object Load(ContentFile file, Type asked);
}
