using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Logging;
using Larkspur.Utilities;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using static Veyra.EnvironmentCustomisation.EnvironmentCustomisationItemsDatabase;

namespace Veyra.EnvironmentCustomisation;

/// <summary>A room whose furniture follows a player's record.</summary>
public interface ICustomisedEnvironment
{
    /// <summary>Shows in each place what belongs there.</summary>
    Task LoadEnvironment();

    /// <summary>Uses these choices instead of the player's own from the next load on.</summary>
    void SetCustomCustomisationData(Customisation customisation);

    void ClearCustomCustomisationData();

    /// <summary>Makes the item in one place glow, and no other.</summary>
    void Highlight(RoomPlace? place);

    /// <summary>The item that is currently shown in a place.</summary>
    EnvironmentItemData? GetShownItem(int category);

    /// <summary>Releases what was loaded. A room that was never shown never woke up, so it isn't told when it is destroyed.</summary>
    void Unload();
}

/// <summary>Decides what each place of a room shows, and follows the decoration screen while the player tries things out.</summary>
public abstract class CustomisedEnvironmentBase<EnvironmentDatabaseType> : BaseBehaviour, ICustomisedEnvironment
    where EnvironmentDatabaseType : EnvironmentCustomisationItemsDatabase
{
    [Authored] string environmentItemsDatabaseAddress = "";

    readonly Dictionary<int, VisuallyEquippedEnvironmentItemHandler> equippedItemHandlers = [];
    readonly MainThreadLock refreshEnvironmentLock = new();
    Customisation? customCustomisationData;
    bool isListening;

    /// <summary>Null until it is loaded. A room without one stays bare.</summary>
    [NotAuthored] public EnvironmentDatabaseType? EnvironmentDatabase { get; private set; }

    /// <summary>Whether places that may stay empty show their default until the player chooses.</summary>
    protected virtual bool StartsFurnished => false;

    static Customisation Own => ServerService.User.Customisation;

    public void SetCustomCustomisationData(Customisation customisation) => customCustomisationData = customisation;

    public void ClearCustomCustomisationData() => customCustomisationData = null;

    public async Task LoadEnvironment()
    {
        if (EnvironmentDatabase == null) await LoadEnvironmentCustomisation();
        await Refresh();
        if (isListening) return;
        isListening = true;
        EventManager.Listen<HubWorld.ChangeEnvironmentItem>(OnItemChangeRequested, this);
        EventManager.Listen<HubWorld.RefreshEnvironmentItems>(() => Refresh().Forget(), this);
        EventManager.Listen<HubWorld.EnvironmentItemConfirmed>(OnItemConfirmed, this);
    }

    /// <summary>Updates every place. Unchanged ones cost nothing.</summary>
    public async Task Refresh()
    {
        using var hold = await refreshEnvironmentLock.Lock("Refresh environment customisation");
        if (IsDestroyed || EnvironmentDatabase is not { } room) return;
        // The player's prizes aren't shown in a friend's room.
        var prizes =
            customCustomisationData is null ? Customisation.GetEventEnvironmentItems(room.EnvironmentType, room.EnvironmentLevelID) : [];
        await Task.WhenAll(room.places.Select(place => HandlerOf(place).ShowEquippedItem(Resolve(room, place, prizes), false)));
    }

    public EnvironmentItemData? GetShownItem(int category) => equippedItemHandlers.GetValueOrDefault(category)?.ItemData;

    public void Highlight(RoomPlace? place)
    {
        foreach (var handler in equippedItemHandlers.Values) handler.Glow(place is not null && handler.ItemData?.Place == place);
    }

    public void Unload()
    {
        foreach (var handler in equippedItemHandlers.Values) handler.Release();
    }

    async Task LoadEnvironmentCustomisation()
    {
        try
        {
            var environments = Service.Get<EnvironmentService>();
            EnvironmentDatabase = await environments.GetEnvironmentItemDatabase<EnvironmentDatabaseType>(environmentItemsDatabaseAddress);
        }
        catch (Exception error) { Log.Error($"Failed to load environment asset '{environmentItemsDatabaseAddress}': {error}"); }
    }

    EnvironmentItemData? Resolve(EnvironmentDatabaseType room, RoomPlace place, IReadOnlyDictionary<int, int> prizes)
    {
        int? hash = prizes.TryGetValue(place.category, out int prize) ? prize : GetEquippedItem(room, place.category);
        if (Array.Find(place.styles, style => style.itemHashId == hash) is { } chosen) return chosen;
        bool staysEmpty = hash != null && room.AllowNoneItemTypes.Contains(place.category);
        return staysEmpty ? null : Array.Find(place.styles, style => style.isDefault);
    }

    /// <returns>The hash of the chosen item; 0 for none, null for the default.</returns>
    int? GetEquippedItem(EnvironmentDatabaseType room, int category)
    {
        var stored = (customCustomisationData ?? Own).GetAssignedCustomisationItemDict(room.EnvironmentType, room.EnvironmentLevelID);
        if (customCustomisationData is not null) return stored.GetValueOrDefault(category);
        // Rooms of one kind share their previews, which only apply to the visible one.
        if (Object.ActiveInHierarchy && PreviewsOf(room).TryGetValue(category, out int tried)) return tried;
        return stored.TryGetValue(category, out int kept) ? kept : StartsFurnished ? null : 0;
    }

    static Dictionary<int, int> PreviewsOf(EnvironmentDatabaseType room) =>
        room.EnvironmentType == HubWorldEnvironments.Home ? Own.HomeItemsPreview : Own.OfficeItemsPreview;

    VisuallyEquippedEnvironmentItemHandler HandlerOf(RoomPlace place) =>
        equippedItemHandlers.TryGetValue(place.category, out var known) ? known : equippedItemHandlers[place.category] = new(Transform);

    void OnItemChangeRequested(object sender, HubWorld.ChangeEnvironmentItem request)
    {
        if (!Object.ActiveInHierarchy || EnvironmentDatabase is not { } room || request.environment != room.EnvironmentType) return;
        if (room.FindPlace(request.itemCategoryIndex) is not { } place) return;
        var item = Array.Find(place.styles, style => style.itemId == request.itemId);
        PreviewsOf(room)[place.category] = item?.itemHashId ?? 0;
        HandlerOf(place).ShowEquippedItem(item, request.playEquipAnimation).Forget();
    }

    void OnItemConfirmed(object sender, HubWorld.EnvironmentItemConfirmed confirmed)
    {
        if (Object.ActiveInHierarchy) equippedItemHandlers.GetValueOrDefault(confirmed.itemCategoryIndex)?.TriggerParticles();
    }
}
