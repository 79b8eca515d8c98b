using Larkspur.GameFramework;
using Larkspur.Logging;
using Larkspur.RemoteAssets;

namespace Veyra.Framework;

/// <summary>Lists the web content that must be downloaded before play, and downloads more while the player plays.</summary>
[DependsOn(typeof(RemoteAssetService))]
public sealed class PreDownloadAssetsService : Component, IServiceStandard, IPreDownloadRemoteAssets
{
    /// <summary>Keys, addresses or labels.</summary>
    [Authored] string[] preDownloadAssetIds = [], preDownloadBackgroundAssetIds = [];

    public Task<IReadOnlyList<ContentLocation>> GetPreDownloadAssetAddresses() => ContentCatalogue.FindLocationsAsync(preDownloadAssetIds);

    public void InitEssentials() => DownloadInBackground().Forget();

    public void InitFinal() { }

    /// <summary>Whatever fails to download is fetched when it is first needed.</summary>
    async Task DownloadInBackground()
    {
        var locations = await ContentCatalogue.FindLocationsAsync(preDownloadBackgroundAssetIds);
        string task = $"Pre-Download {locations.Count} in background";
        Log.TaskStart(Log.Severity.Debug, nameof(PreDownloadAssetsService), task);
        await ContentCatalogue.Download(locations, Lifetime).Completion;
        Log.TaskComplete(Log.Severity.Debug, nameof(PreDownloadAssetsService), task);
    }
}
