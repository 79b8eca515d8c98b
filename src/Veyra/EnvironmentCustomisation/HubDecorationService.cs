using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Core;
using Veyra.Server;
using static Veyra.EnvironmentCustomisation.EnvironmentCustomisationItemsDatabase;

namespace Veyra.EnvironmentCustomisation;

/// <summary>A place in a room, as the server's catalogue and the daily goals identify it.</summary>
/// <param name="RoomIndex">The room's id.</param>
public readonly record struct EnvironmentTypeCategory(int RoomIndex, int Category);

/// <summary>What the daily goals need to know about furniture.</summary>
public interface IHubDecorationService : IService
{
    /// <summary>The place of each piece in the catalogue, in catalogue order and with duplicates.</summary>
    IEnumerable<EnvironmentTypeCategory> GetAvailableEnvironmentCategories();

    /// <summary>The place's name; an empty text if the room has no such place.</summary>
    LocID GetCategoryLocId(EnvironmentTypeCategory environmentCategory);
}

/// <summary>Knows the rooms that can be furnished, and which room and place each piece belongs to.</summary>
[DependsOn(typeof(ServerService))]
public sealed class HubDecorationService : IServiceAsync, IHubDecorationService
{
    public const string ItemClass = "environment-item";

    /// <summary>Homes before offices, each by its level.</summary>
    EnvironmentCustomisationItemsDatabase[] rooms = [];

    public string EssentialsLoadingMessage => "Loading Environment Items";
    public string FinalLoadingMessage => "";

    public IReadOnlyList<EnvironmentCustomisationItemsDatabase> Rooms => rooms;

    public bool DecorationsAndReputationEnabled =>
        Service.Get<IRemoteConfigService>().RemoteConfigValueEquals("enable_customisation_reputation", true, true);

    static IEnumerable<ICatalogItem> CatalogItems => ServerService.CatalogItems.Where(item => item.ItemClass == ItemClass);

    public Task InitEssentials() => LoadAllEnvironmentsCustomisations();

    public Task InitFinal() => Task.CompletedTask;

    public Task LoadAllEnvironmentsCustomisations() =>
        AsyncCall.TryAllowRetry(
            LoadRooms, FailureTexts.DownloadFailedTitle, FailureTexts.DownloadFailedBody, AsyncCall.LoadingScreenType.None);

    public EnvironmentCustomisationItemsDatabase GetEnvironmentData(
        HubWorldEnvironments environment, EnvironmentIndex environmentIndex) =>
        Array.Find(rooms, room => room.EnvironmentType == environment && room.EnvironmentLevelID == environmentIndex)
        ?? throw new InvalidOperationException(
            $"No Hubworld environment data found for environment: {environment} at index {environmentIndex}");

    public IEnumerable<EnvironmentTypeCategory> GetAvailableEnvironmentCategories() => CatalogItems.Select(GetCategory);

    public ICatalogItem[] GetEnvironmentTypeCatalogItems(EnvironmentTypeCategory environmentCategory) =>
        [.. CatalogItems.Where(item => GetCategory(item) == environmentCategory)];

    public LocID GetCategoryLocId(EnvironmentTypeCategory environmentCategory)
    {
        var room = Array.Find(rooms, room => room.roomID == environmentCategory.RoomIndex)
            ?? throw new InvalidOperationException($"Cannot find task for room ID {environmentCategory.RoomIndex}");
        return room.FindPlace(environmentCategory.Category)?.Name ?? new(0);
    }

    public bool GetEnvironmentInfoFromDecorationID(string? decorationId, out EnvironmentItemInfo environmentItemInfo) =>
        Find(item => item.itemId == decorationId, out environmentItemInfo);

    public bool GetEnvironmentInfoFromDecorationHash(int decoHash, out EnvironmentItemInfo environmentItemInfo) =>
        Find(item => item.itemHashId == decoHash, out environmentItemInfo);

    /// <summary>Where a piece of the catalogue belongs.</summary>
    public static EnvironmentTypeCategory GetCategory(ICatalogItem item) =>
        new((int)item.CustomData["roomID"], (int)item.CustomData["category"]);

    async Task LoadRooms()
    {
        var type = typeof(EnvironmentCustomisationItemsDatabase);
        var locations = await ContentCatalogue.FindLocationsAsync(EnvironmentService.EnvDatabaseAssetsLabel, type);
        var loaded = await Task.WhenAll(locations.Select(at => VeyraAssets.LoadAssetAsync<EnvironmentCustomisationItemsDatabase>(at)));
        rooms = [.. loaded.OrderBy(room => room.EnvironmentType).ThenBy(room => room.EnvironmentLevelID)];
    }

    bool Find(Func<EnvironmentItemData, bool> isWanted, out EnvironmentItemInfo info)
    {
        foreach (var room in rooms)
        {
            if (room.AllItems.FirstOrDefault(isWanted) is not { } item) continue;
            info = new(room.EnvironmentType, room.EnvironmentLevelID, item.Place.category, item.Place.Name, item);
            return true;
        }
        info = default;
        return false;
    }

    /// <param name="environmentLevel">Which room of its kind, from 0.</param>
    public readonly record struct EnvironmentItemInfo(
        HubWorldEnvironments environment, int environmentLevel, int customisationCategoryIndex, LocID customisationCategoryLocId,
        EnvironmentItemData decorationData);
}
