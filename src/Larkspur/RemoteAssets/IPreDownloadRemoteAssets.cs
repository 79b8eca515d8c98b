using Engine;

namespace Larkspur.RemoteAssets;

/// <summary>A service that needs content on the device before start-up ends.</summary>
public interface IPreDownloadRemoteAssets
{
    /// <summary>Says what it needs. Asked of the created service, whose own start-up may not have begun.</summary>
    Task<IReadOnlyList<ContentLocation>> GetPreDownloadAssetAddresses();
}
