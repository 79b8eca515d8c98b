namespace Engine;

/// <summary>One file of the content.</summary>
/// <param name="Path">Below the content base, with "/" between folders.</param>
/// <param name="Hash">SHA-256 in small hexadecimal letters; empty for files of a local folder.</param>
/// <param name="Needs">Paths of the files that this one refers to; empty for files of a local folder, which need no download.</param>
sealed record ContentEntry(string Path, long Size, string Hash, IReadOnlyList<string> Needs);
