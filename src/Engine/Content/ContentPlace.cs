namespace Engine;

/// <summary>A thing that can be loaded: a file or a part of one, and the loader that makes it.</summary>
sealed record ContentPlace(string Address, ContentEntry Entry, string Part, IContentLoader Loader);
