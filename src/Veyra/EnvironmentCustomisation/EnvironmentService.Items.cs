using Larkspur.GameFramework;
using Larkspur.Logging;
using Veyra.Core;
using Veyra.Server;
using static Veyra.EnvironmentCustomisation.EnvironmentCustomisationItemsDatabase;

namespace Veyra.EnvironmentCustomisation;

// The furniture of all rooms.
public sealed partial class EnvironmentService
{
    public const string EnvDatabaseAssetsLabel = "EnvironmentCustomisationDatabase";

    /// <summary>The rooms that could be furnished before furniture had prices.</summary>
    static readonly Type[] RoomsOnceFree =
    [
        typeof(Home01EnvironmentCustomisationItemsDatabase),
        typeof(Home02EnvironmentCustomisationItemsDatabase),
        typeof(Office01EnvironmentCustomisationItemsDatabase),
    ];

    [Authored] SceneObject itemTemplate = null!, placeItemPFX = null!;

    /// <summary>Keys of what is downloaded before the game starts.</summary>
    [Authored] string[] preDownloadEnvironments = [], preDownloadEnvironmentItems = [];

    readonly Dictionary<Type, EnvironmentCustomisationItemsDatabase> environmentItemDatabases = [];
    readonly Dictionary<string, EnvironmentItemData> itemsById = [];

    /// <summary>Whether furniture has prices.</summary>
    public bool UseApartmentItemCosts =>
        Service.Get<IRemoteConfigService>().RemoteConfigValueEquals("enabled_apartment_item_costs", true, false);

    /// <summary>The template of every piece of furniture.</summary>
    public SceneObject ItemTemplate => itemTemplate;

    public SceneObject PlaceItemPFX => placeItemPFX;

    public static string GetArtAddress(EnvironmentItemData item) =>
        item.GetArtAddress(ServerService.CatalogFilterService.UseEnvironmentItemsABVariant);

    public Task<IReadOnlyList<ContentLocation>> GetPreDownloadAssetAddresses() =>
        ContentCatalogue.FindLocationsAsync([.. preDownloadEnvironments, .. preDownloadEnvironmentItems]);

    /// <summary>A room's database; loaded from the address if it wasn't found at the start.</summary>
    public async Task<T?> GetEnvironmentItemDatabase<T>(string? databaseAddress) where T : EnvironmentCustomisationItemsDatabase
    {
        if (environmentItemDatabases.TryGetValue(typeof(T), out var known)) return (T)known;
        if (string.IsNullOrWhiteSpace(databaseAddress)) return null;
        var loaded = await VeyraAssets.LoadAssetAsync<EnvironmentCustomisationItemsDatabase>(databaseAddress);
        if (loaded is not T database)
        {
            throw new InvalidOperationException(
                $"Environment item database type mis-match, was type '{loaded?.GetType().FullName}', "
                + $"but expected type '{typeof(T).FullName}'");
        }
        Keep(database);
        return database;
    }

    public EnvironmentItemData? GetDecorationItem(string itemId) => itemsById.GetValueOrDefault(itemId);

    public string GetDecorationItemAssetIcon(string itemId) => GetDecorationItem(itemId) switch
    {
        null => "",
        { iconOverrideAddress: { Length: > 0 } icon } => icon,
        var item => GetArtAddress(item),
    };

    public Sprite GetCroppedEnvironmentItemSprite(Sprite sprite)
    {
        var (left, top, right, bottom) = sprite.Border;
        return new(sprite.Picture, sprite.Part.Inset(left, top, right, bottom), pixelsPerUnit: 1);
    }

    public async Task<Sprite?> LoadDecorationIcon(string itemId)
    {
        if (GetDecorationItemAssetIcon(itemId) is not { Length: > 0 } address) return null;
        // Never released: shapes are small, and each piece then has one picture however often its icon is requested.
        return GetCroppedEnvironmentItemSprite(await VeyraAssets.LoadAssetAsync<Sprite>(address));
    }

    /// <summary>Asks the server to grant pieces that are placed in the player's rooms but missing from the inventory.</summary>
    public async Task GrantMissingDecorationItems()
    {
        if (!UseApartmentItemCosts) return;
        var inventory = User.Inventory ?? throw new InvalidOperationException("Missing player inventory");
        var rooms = RoomsOnceFree.Where(environmentItemDatabases.ContainsKey).Select(type => environmentItemDatabases[type]);
        string[] missing = [.. rooms.SelectMany(FindPlacedItems).Except(inventory.Items.Select(item => item.ItemId))];
        if (missing.Length == 0) return;
        await User.RunGenericUpdateServerScript("Entity-GrantMissingEnvironmentItems", new Dictionary<string, object?>
        {
            ["missingItems"] = missing,
            ["catalogVersion"] = ServerService.Server.CatalogVersion,
        });
    }

    /// <summary>Older versions didn't record it when the player kept the piece that was already there. This keeps it in place.</summary>
    void RecordKeptPieces()
    {
        foreach (var task in Tasks.GetAllTasksForChapter(0, Narrative.NarrativeMode.CustomisationNarrative))
        {
            var room = User.Customisation.GetAssignedCustomisationItemDict(task.environmentType, task.environmentIndex);
            if (room.ContainsKey(task.categoryID) || !task.CheckIfHasBeenCompleted()) continue;
            if (Array.Find(task.availableItems, style => User.OwnsItem(style)) is { } kept && GetDecorationItem(kept) is { } item)
                room[task.categoryID] = item.itemHashId;
        }
    }

    static IEnumerable<string> FindPlacedItems(EnvironmentCustomisationItemsDatabase room)
    {
        foreach (var (category, hash) in User.Customisation.GetAssignedCustomisationItemDict(room.EnvironmentType, room.EnvironmentLevelID))
        {
            if (room.FindPlace(category) is not { } place)
                Log.Warning(
                    nameof(EnvironmentService), $"The record has an item for place {category} of {room.Name}, which has no such place");
            else if (Array.Find(place.styles, style => style.itemHashId == hash) is { } item) yield return item.itemId;
        }
    }

    async Task LoadEnvironmentItemDatabases()
    {
        try
        {
            var locations =
                await ContentCatalogue.FindLocationsAsync(EnvDatabaseAssetsLabel, typeof(EnvironmentCustomisationItemsDatabase));
            await Task.WhenAll(
                locations.Select(async at => Keep(await VeyraAssets.LoadAssetAsync<EnvironmentCustomisationItemsDatabase>(at))));
        }
        catch (Exception error) { Log.Error(nameof(EnvironmentService), $"Failed to load environment database bundles: {error.Message}"); }
    }

    void Keep(EnvironmentCustomisationItemsDatabase database)
    {
        environmentItemDatabases[database.GetType()] = database;
        foreach (var item in database.AllItems) itemsById.TryAdd(item.itemId, item);
    }
}
