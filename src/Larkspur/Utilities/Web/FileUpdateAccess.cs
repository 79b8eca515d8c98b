namespace Larkspur.Utilities;

/// <summary>Who may update files, and where. Comes from a setting of the build; it is never logged.</summary>
public sealed class FileUpdateAccess(string host, string key)
{
    public string Host { get; } = host;

    internal string Key { get; } = key;
}
