namespace Veyra.Events;

/// <summary>The start looks for content to download.</summary>
public struct RemoteAssetDownloadStartEvent
{
    /// <summary>Always 0: the size is not known yet.</summary>
    public long DownloadSize;
}
