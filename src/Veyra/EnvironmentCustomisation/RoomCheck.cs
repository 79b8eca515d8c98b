using Veyra.CharacterCreator;

namespace Veyra.EnvironmentCustomisation;

/// <summary>Finds rooms whose file disagrees with their enumeration, their pictures or itself.</summary>
sealed class RoomCheck : IContentCheck
{
    public IEnumerable<ContentException> Check()
    {
        var hashes = new HashSet<int>();
        var texts = PeopleCheck.ReadTexts();
        foreach (var room in ContentCheck.FindAll<EnvironmentCustomisationItemsDatabase>())
        {
            string[] slots = Enum.GetNames(room.SlotType);
            foreach (string slot in slots.Where(slot => room.places.Count(place => place.place == slot) != 1))
                yield return ContentCheck.FaultOf(room, $"The place {slot} must be written once.");
            foreach (var task in room.tasks.Where(task => !slots.Contains(task.place)))
                yield return ContentCheck.FaultOf(task, $"The room has no place {task.place}: write one of {string.Join(", ", slots)}.");
            foreach (var task in room.tasks.Except(room.tasks.DistinctBy(task => task.place)))
                yield return ContentCheck.FaultOf(task, $"{task.place} has a task already, and its pin can lead to only one.");
            foreach (var (before, task) in room.tasks.Zip(room.tasks.Skip(1)))
                if (task.rank < before.rank) yield return ContentCheck.FaultOf(task, "Tasks are done in order, so their ranks can't fall.");
            foreach (var place in room.places)
            {
                foreach (var fault in FindFaults(room, place, Array.IndexOf(slots, place.place), hashes)) yield return fault;
                if (!texts.ContainsKey(place.Name.locId))
                    yield return ContentCheck.FaultOf(place,
                        $"It has no name: add the row {place.place}_EnvCategoryName to texts/rooms.tsv.");
                foreach (var style in place.styles.Where(style => style.playerCanSelect && !texts.ContainsKey(style.itemName.locId)))
                    yield return ContentCheck.FaultOf(style, $"It has no name: add the row {style.itemId} to texts/furniture.tsv.");
            }
        }
    }

    static IEnumerable<ContentException> FindFaults(
        EnvironmentCustomisationItemsDatabase room, RoomPlace place, int slot, HashSet<int> hashes)
    {
        if (place.category != slot)
            yield return ContentCheck.FaultOf(place, $"In {room.SlotType.Name}, {place.place} has the number {slot}.");
        if (room.tasks.Any(task => task.place == place.place) && place.styles.Count(style => style.isDefault) != 1)
            yield return ContentCheck.FaultOf(place, $"{place.place} needs exactly one style with \"isDefault\": true.");
        foreach (var style in place.styles)
        {
            if (!hashes.Add(style.itemHashId))
                yield return ContentCheck.FaultOf(style, $"Records can't tell {style.itemId} from another id.");
            if (style.playerCanSelect && style.costToBuy == 0)
                yield return ContentCheck.FaultOf(style, "It has no \"price\". A piece that is only won has \"playerCanSelect\": false.");
            string art = style.GetArtAddress(useABVariant: false);
            if (ContentCatalogue.Has<Sprite>(art) && ContentCatalogue.Load<Sprite>(art).PixelSize is var size && size != place.size)
                yield return ContentCheck.FaultOf(style,
                    $"{art} is {size.X} x {size.Y} pixels, but its place is {place.size.X} x {place.size.Y}.");
        }
    }
}
