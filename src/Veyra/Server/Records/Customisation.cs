using Larkspur.GameFramework;
using Newtonsoft.Json;
using Veyra.Core;

namespace Veyra.Server;

/// <summary>The furniture in the player's rooms: for each room, the chosen item for each slot.</summary>
public sealed class Customisation : SafeSaveObject
{
    /// <summary>Asks the live events to add the decorations that the player has earned in them.</summary>
    public static event Action<List<ProgressionEventSettings.EventDecoration>>? compileEventDecorations;

    public override string ObjectId => SaveKeys.Customisation;
    public override UserDataStorageType StorageType => UserDataStorageType.LargeAndModerate;

    public Dictionary<int, int> HomeItems { get; set; } = [];
    public Dictionary<int, int> Home02Items { get; set; } = [];
    public Dictionary<int, int> Home03Items { get; set; } = [];

    /// <summary>What the player is trying out at home.</summary>
    [JsonIgnore] public Dictionary<int, int> HomeItemsPreview { get; set; } = [];

    public Dictionary<int, int> OfficeItems { get; set; } = [];
    public Dictionary<int, int> Office02Items { get; set; } = [];
    public Dictionary<int, int> Office03Items { get; set; } = [];

    /// <summary>What the player is trying out in an office.</summary>
    [JsonIgnore] public Dictionary<int, int> OfficeItemsPreview { get; set; } = [];

    [ProgramLoad]
    static void Init() => compileEventDecorations = null;

    /// <summary>The decorations that live events add to a room, by slot.</summary>
    public static Dictionary<int, int> GetEventEnvironmentItems(HubWorldEnvironments environmentType, int environmentIndex)
    {
        List<ProgressionEventSettings.EventDecoration> decorations = [];
        compileEventDecorations?.Invoke(decorations);
        Dictionary<int, int> items = [];
        foreach (var decoration in decorations)
        {
            if (decoration.enviromentType == environmentType && decoration.environmentIndex == environmentIndex)
                items[decoration.decorationSlotID] = decoration.decorationHash;
        }
        return items;
    }

    /// <summary>The room's own map: changing it changes the record.</summary>
    public Dictionary<int, int> GetAssignedCustomisationItemDict(HubWorldEnvironments environmentType, int environmentIndex) =>
        (environmentType, environmentIndex) switch
        {
            (HubWorldEnvironments.Home, 2) => Home03Items,
            (HubWorldEnvironments.Home, 1) => Home02Items,
            (HubWorldEnvironments.Home, _) => HomeItems,
            (_, 2) => Office03Items,
            (_, 1) => Office02Items,
            _ => OfficeItems,
        };

    public bool HasPurchasedItem(string itemId) => ServerService.User.Inventory != null && ServerService.User.OwnsItem(itemId);

    /// <summary>Keeps what the player is trying out in the current room.</summary>
    /// <returns>Whether that changed the room.</returns>
    public bool SavePreviewItems()
    {
        var (tasks, roomId) = (Service.Get<ITaskSystemService>(), ServerService.User.CoreData.CurrentRoom);
        var type = tasks.GetRoomIDEnvironmentType(roomId);
        var room = GetAssignedCustomisationItemDict(type, tasks.GetRoomIDEnvironmentIndex(roomId));
        bool hasChanged = false;
        foreach (var (slot, item) in type == HubWorldEnvironments.Home ? HomeItemsPreview : OfficeItemsPreview)
        {
            hasChanged |= !room.TryGetValue(slot, out int before) || before != item;
            room[slot] = item;
        }
        ClearPreviewItems();
        return hasChanged;
    }

    public void ClearPreviewItems()
    {
        HomeItemsPreview.Clear();
        OfficeItemsPreview.Clear();
    }
}
