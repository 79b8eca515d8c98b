using System.Globalization;
using Engine;
using Larkspur.GameFramework;

namespace Larkspur.RemoteAssets;

/// <summary>
/// Fetches, before the game leaves its loading state, all content that any service needs early. Start-up goes on only after a
/// pass has succeeded: each round tries twice, then asks the player.
/// </summary>
public abstract class RemoteAssetService : IServiceAsync, ILoadingScreenService
{
    static readonly string[] byteSuffixes = ["bytes", "kb", "mb", "gb"];

    public bool Downloading { get; private set; }

    /// <summary>Bytes that the current pass has to fetch; 0 until known.</summary>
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

    /// <summary>Finds out what there is to fetch.</summary>
    protected virtual Task OpenContent() => ContentCatalogue.OpenAsync();

    /// <summary>Tells the player that the download failed; ends when the player wants another try.</summary>
    protected abstract Task ShowDownloadFailedPopup();

    /// <summary>One pass; false when it failed, which the log tells.</summary>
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

    /// <summary>A size as people read it; above 512 of a unit it moves on to the next.</summary>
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
    /// <summary>Says what it needs. Asked of the created service, whose own start-up may not have begun.</summary>
    Task<IReadOnlyList<ContentLocation>> GetPreDownloadAssetAddresses();
}
