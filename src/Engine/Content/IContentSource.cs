namespace Engine;

/// <summary>Where content comes from: a folder or a web address.</summary>
interface IContentSource
{
    /// <summary>Where it is, for messages.</summary>
    string Place { get; }

    /// <summary>What there is; null until <see cref="OpenAsync"/> has found out.</summary>
    ContentIndex? Index { get; }

    /// <exception cref="ContentException">The content can't be reached, and none of it is on this device.</exception>
    Task OpenAsync(CancellationToken cancel);

    string Locate(ContentEntry entry);

    bool IsOnDevice(ContentEntry entry);

    /// <exception cref="ContentException">The file isn't on this device.</exception>
    byte[] Read(ContentEntry entry);

    /// <param name="received">Hears of each piece of the file as it arrives, in bytes.</param>
    Task DownloadAsync(ContentEntry entry, Action<int>? received, CancellationToken cancel);
}
