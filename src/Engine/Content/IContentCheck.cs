namespace Engine;

/// <summary>
/// A check of the game's own: that levels can be won, that stories reach their end. Write a class that implements this and has a
/// constructor without parameters; <see cref="ContentCheck"/> finds it.
/// </summary>
public interface IContentCheck
{
    /// <summary>Looks at the open content and gives every fault, with its file where possible.</summary>
    IEnumerable<ContentException> Check();
}
