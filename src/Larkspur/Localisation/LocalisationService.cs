using Engine;
using Larkspur.GameFramework;
using Larkspur.RemoteAssets;
using Larkspur.Utilities;

namespace Larkspur.Localisation;

/// <summary>Loads the tables at start-up and chooses the language.</summary>
public sealed class LocalisationService : BaseBehaviour, IServiceAsync, IPreDownloadRemoteAssets, ILocalisationService
{
    /// <summary>The tables' content addresses or labels. If two tables have a text with the same id, the first table's is used.</summary>
    [Authored] string[] addressesForIndividualLocTables = [];

    public bool LocalisationInitialised { get; private set; }
    public string EssentialsLoadingMessage => "Setting Up Languages";
    public string FinalLoadingMessage => "";

    public async Task InitEssentials()
    {
        var tables = new List<TextAsset>(addressesForIndividualLocTables.Length);
        foreach (string address in addressesForIndividualLocTables)
        {
            var found = await ContentCatalogue.FindLocationsAsync(address);
            // A missing table doesn't stop the game, but must be reported.
            if (found.Count == 0) EngineLog.Error($"LocalisationService@ There is no table of texts at {address}");
            tables.AddRange(await Task.WhenAll(found.Select(table => TextAsset.LoadAsync(table.PrimaryKey))));
        }
        await LocManager.RuntimeInitialise(tables);
        LocalisationInitialised = true;
    }

    public Task InitFinal() => Task.CompletedTask;

    public async Task<IReadOnlyList<ContentLocation>> GetPreDownloadAssetAddresses()
    {
        try { return await ContentCatalogue.FindLocationsAsync(addressesForIndividualLocTables); }
        catch (ContentException error)
        {
            throw new InvalidOperationException($"The localisation service's remote content could not be fetched: {error.Message}", error);
        }
    }
}

public interface ILocalisationService
{
    /// <summary>False until the texts are there and the language is chosen.</summary>
    bool LocalisationInitialised { get; }
}
