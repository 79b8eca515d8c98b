namespace Play;

/// <summary>Finds the game's content next to the program, or in the source folder that it was built from.</summary>
static class ContentFolder
{
    /// <param name="wanted">A folder or web address specified by the player; null finds the game's own.</param>
    /// <exception cref="DirectoryNotFoundException">There is no content folder.</exception>
    public static string Choose(string? wanted)
    {
        if (wanted != null)
            return wanted.Contains("://") || Directory.Exists(wanted)
                ? wanted
                : throw new DirectoryNotFoundException($"There is no content folder {Path.GetFullPath(wanted)}.");
        for (var at = new DirectoryInfo(AppContext.BaseDirectory); at != null; at = at.Parent)
        {
            string folder = Path.Combine(at.FullName, "content");
            if (Directory.Exists(folder)) return folder;
        }
        throw new DirectoryNotFoundException(
            $"There is no content folder beside {AppContext.BaseDirectory} or above it. Name it with --content FOLDER.");
    }
}
