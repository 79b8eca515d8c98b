namespace Play;

/// <summary>Finds the game's content beside the program, or in the folder of the sources that it was built from.</summary>
static class ContentFolder
{
    public static string Find()
    {
        for (var at = new DirectoryInfo(AppContext.BaseDirectory); at != null; at = at.Parent)
        {
            string folder = Path.Combine(at.FullName, "content");
            if (Directory.Exists(folder)) return folder;
        }
        throw new DirectoryNotFoundException($"There is no content folder beside {AppContext.BaseDirectory} or above it. Name it with --content FOLDER.");
    }
}
