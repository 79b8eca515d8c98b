using Larkspur.GameFramework;
using Larkspur.Logging;
using Larkspur.RemoteAssets;

namespace Veyra.Framework;

/// <summary>Says which content from the web has to be here before play, and fetches more while the player plays.</summary>
[DependsOn(typeof(RemoteAssetService))]
public sealed class PreDownloadAssetsService : Component, IServiceStandard, IPreDownloadRemoteAssets
{
    /// <summary>Keys, addresses or labels.</summary>
    [Authored] string[] preDownloadAssetIds = [], preDownloadBackgroundAssetIds = [];

    public Task<IReadOnlyList<ContentLocation>> GetPreDownloadAssetAddresses() => ContentCatalogue.FindLocationsAsync(preDownloadAssetIds);

    public void InitEssentials() => DownloadInBackground().Forget();

    public void InitFinal() { }

    /// <summary>What doesn't arrive is fetched when it is first needed.</summary>
    async Task DownloadInBackground()
    {
        var locations = await ContentCatalogue.FindLocationsAsync(preDownloadBackgroundAssetIds);
        string task = $"Pre-Download {locations.Count} in background";
        Log.TaskStart(Log.Severity.Debug, nameof(PreDownloadAssetsService), task);
        await ContentCatalogue.Download(locations, Lifetime).Completion;
        Log.TaskComplete(Log.Severity.Debug, nameof(PreDownloadAssetsService), task);
    }
}
