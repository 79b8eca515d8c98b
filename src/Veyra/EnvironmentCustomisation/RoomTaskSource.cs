using Veyra.Core;
using Veyra.TaskSystem;

namespace Veyra.EnvironmentCustomisation;

/// <summary>Creates the furnishing tasks from the rooms' own files.</summary>
public sealed class RoomTaskSource : DecorationTaskSource
{
    public EnvironmentCustomisationItemsDatabase[] rooms = [];

    public override IEnumerable<DecorationTask> MakeTasks() =>
        from room in rooms.OrderBy(room => room.roomID)
        from task in room.tasks
        from place in room.places.Where(place => place.place == task.place)
        select new DecorationTask(MakeNode(room, place, task.rank), [.. task.boosters.Select(MakePrize)]);

    static Reward MakePrize(KeyValuePair<string, int> booster) =>
        new() { Type = RewardType.Item, Id = booster.Key, Amount = booster.Value };

    static TaskNode MakeNode(EnvironmentCustomisationItemsDatabase room, RoomPlace place, int rank) => new()
    {
        uniqueTaskId = $"{room.EnvironmentType}{room.EnvironmentLevelID + 1}_{place.place}",
        currencyCost = rank,
        taskDisplayName = place.Name,
        roomID = room.roomID,
        environmentType = room.EnvironmentType,
        environmentIndex = room.EnvironmentLevelID,
        categoryID = place.category,
        availableItems = [.. place.styles.Where(style => style.playerCanSelect).Select(style => style.itemId)],
        hubEnvironmentId = EnvironmentService.GetEnvironmentID(room.EnvironmentType, new(room.EnvironmentLevelID + 1)),
    };
}
