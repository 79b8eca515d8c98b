namespace Veyra.Events;

/// <summary>All content that the start needs is here.</summary>
public struct RemoteAssetDownloadCompleteEvent
{
    /// <summary>Seconds since the search for it began.</summary>
    public float InitTime;

    /// <summary>Bytes.</summary>
    public long DownloadSize;
}
