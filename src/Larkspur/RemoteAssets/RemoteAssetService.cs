using System.Globalization;
using Engine;
using Larkspur.GameFramework;

namespace Larkspur.RemoteAssets;

/// <summary>
/// Downloads all content that services need early, before the game leaves its loading state. Start-up continues only when a pass
/// has succeeded: each round tries twice, then asks the player.
/// </summary>
public abstract class RemoteAssetService : IServiceAsync, ILoadingScreenService
{
    static readonly string[] byteSuffixes = ["bytes", "kb", "mb", "gb"];

    public bool Downloading { get; private set; }

    /// <summary>How many bytes the current pass has to download; 0 until known.</summary>
    public long DownloadSize { get; private set; }

    public long DownloadRemaining { get; private set; }
    public long AmountDownloaded { get; private set; }

    /// <summary>From 0 to 1.</summary>
    public virtual float PercentComplete { get; private set; }

    public string DownloadRemainingStr => BytesToString(DownloadRemaining);
    public string AmountDownloadedStr => BytesToString(AmountDownloaded);

    public virtual string EssentialsLoadingMessage =>
        "Downloading Content" + (DownloadSize != 0 ? $" {AmountDownloadedStr} / {BytesToString(DownloadSize)}" : "...");

    public virtual string FinalLoadingMessage => "";

    public virtual string LoadingScreenMessage => EssentialsLoadingMessage;

    public virtual async Task InitEssentials()
    {
        while (!await DownloadRemoteAssets())
        {
            EngineLog.Info("RemoteAssetService@ Downloading content failed; trying again");
            if (await DownloadRemoteAssets()) break;
            EngineLog.Error("RemoteAssetService@ Downloading content failed");
            await ShowDownloadFailedPopup();
        }
        EngineLog.Info("RemoteAssetService@ Finished downloading content");
        Downloading = false;
        PercentComplete = 1;
    }

    public virtual Task InitFinal() => Task.CompletedTask;

    /// <summary>Finds out what there is to download.</summary>
    protected virtual Task OpenContent() => ContentCatalogue.OpenAsync();

    /// <summary>Tells the player that the download failed; completes when the player wants to retry.</summary>
    protected abstract Task ShowDownloadFailedPopup();

    /// <summary>Runs one pass; if it fails, logs the error and returns false.</summary>
    async Task<bool> DownloadRemoteAssets()
    {
        try
        {
            DownloadSize = 0;
            await OpenContent();
            var locations = await FindLocations();
            if (locations.Length == 0) return true;
            EngineLog.Info("RemoteAssetService@ $ Start get addressable download size $");
            DownloadSize = await ContentCatalogue.FindDownloadSizeAsync(locations);
            EngineLog.Info("RemoteAssetService@ $ Finished get addressable download size $");
            DownloadRemaining = DownloadSize;
            EngineLog.Info($"RemoteAssetService@ Download Size: {BytesToString(DownloadSize)}");
            return DownloadSize < 1 || await Download(locations);
        }
        catch (Exception error)
        {
            EngineLog.Error($"RemoteAssetService@ Downloading content failed: {error}");
            return false;
        }
    }

    static async Task<ContentLocation[]> FindLocations()
    {
        var services = Service.GetAll<IPreDownloadRemoteAssets>();
        if (services.Length > 0)
            EngineLog.Info("RemoteAssetService@ Fetching pre-download asset locations from services: "
                + $"{string.Join(", ", services.Select(s => s.GetType().Name))}");
        var questions = services.Select(s => s.GetPreDownloadAssetAddresses()).ToList();
        EngineLog.Info("RemoteAssetService@ $ Start fetch all IPreDownloadRemoteAssets $");
        var answers = await Task.WhenAll(questions);
        ContentLocation[] locations = [.. answers.SelectMany(a => a)];
        EngineLog.Info($"RemoteAssetService@ $ Finished fetch all IPreDownloadRemoteAssets, found {locations.Length} assets $");
        return locations;
    }

    async Task<bool> Download(ContentLocation[] locations)
    {
        EngineLog.Info("RemoteAssetService@ Downloading content");
        var download = ContentCatalogue.Download(locations);
        Downloading = true;
        while (!download.IsDone)
        {
            PercentComplete = download.Fraction;
            DownloadRemaining = download.TotalBytes - download.DownloadedBytes;
            AmountDownloaded = download.DownloadedBytes;
            await Wait.NextFrame();
        }
        await download.Completion;
        return true;
    }

    /// <summary>A human-readable size; above 512 of a unit it uses the next one.</summary>
    public static string BytesToString(long bytes)
    {
        decimal value = bytes;
        int unit = 0;
        while (Math.Round(value / 1024) >= 1 && unit < byteSuffixes.Length - 1)
        {
            value /= 1024;
            unit++;
        }
        return string.Format(CultureInfo.CurrentCulture, "{0:N1} {1}", value, byteSuffixes[unit]);
    }
}

/// <summary>A service that needs content on the device before start-up ends.</summary>
public interface IPreDownloadRemoteAssets
{
    /// <summary>The content that it needs. Called on the created service, which may not have begun to start.</summary>
    Task<IReadOnlyList<ContentLocation>> GetPreDownloadAssetAddresses();
}
