using Larkspur.Localisation;

namespace Veyra.StoryScenes;

/// <summary>Everybody who speaks in the story.</summary>
public abstract class NarrativeActorDatabase : SettingsAsset
{
    public class CharacterData
    {
        public string characterId = "";
        public LocID characterName = 0;
        public string variantInfo = "";
        public int startingRelationship;

        public bool IsPlayer => NarrativeController.Instance.ActorDatabase.IsPlayerCharacter(characterId);
    }

    public int CharactersCount => GetAllCharacters().Count;

    public abstract CharacterData? PlayerCharacter { get; }

    public abstract IReadOnlyList<CharacterData> GetAllCharacters();

    public bool IsPlayerCharacter(string? characterId) => PlayerCharacter is { } player && player.characterId == (characterId ?? "");

    public CharacterData? GetCharacterData(string? characterId) =>
        GetAllCharacters().FirstOrDefault(character => character.characterId == (characterId ?? ""));
}

/// <summary>The places in which scenes are set.</summary>
public abstract class NarrativeEnvironmentsDatabase : SettingsAsset
{
    public class EnvironmentData
    {
        public string environmentId = "environment_01";
        public Sprite? environmentBackground2D;
    }

    public int EnvironmentsCount => GetAllEnvironments().Count;

    public abstract IReadOnlyList<EnvironmentData> GetAllEnvironments();

    public EnvironmentData? GetEnvironmentData(string environmentId) =>
        GetAllEnvironments().FirstOrDefault(place => place.environmentId == environmentId);
}

/// <summary>The flags that record what happened in the story.</summary>
public abstract class NarrativeEventsDatabase : SettingsAsset
{
    public class EventData
    {
        public string eventId = "event_01";
    }

    public int EventsCount => GetAllEvents().Count;

    public abstract IReadOnlyList<EventData> GetAllEvents();

    public EventData? GetEnvironmentData(string eventId) => GetAllEvents().FirstOrDefault(flag => flag.eventId == eventId);
}

/// <summary>The items that scenes show, give and take.</summary>
public abstract class NarrativeItemsDatabase : SettingsAsset
{
    public abstract class ItemData
    {
        public string itemId = "item_01";
        public LocID itemName = 0, unlockMessage = 0;
        public Sprite? itemIcon;
    }

    public abstract List<ItemData> AllItems { get; }

    public int ItemsCount => AllItems.Count;

    public abstract IReadOnlyList<string> AllItemTypes { get; }

    public ItemData? GetItemData(string? itemId) => AllItems.Find(item => item.itemId == itemId);
}

public class GenericNarrativeActorDatabase : NarrativeActorDatabase
{
    public sealed class GenericCharacterData : CharacterData
    {
        public bool isPlayerCharacter;
    }

    public GenericCharacterData[] narrativeCharacters = [];

    public override CharacterData? PlayerCharacter => Array.Find(narrativeCharacters, character => character.isPlayerCharacter);

    public override IReadOnlyList<CharacterData> GetAllCharacters() => narrativeCharacters;
}

public class GenericNarrativeEnvironmentsDatabase : NarrativeEnvironmentsDatabase
{
    public EnvironmentData[] narrativeEnvironments = [];

    public override IReadOnlyList<EnvironmentData> GetAllEnvironments() => narrativeEnvironments;
}

public class GenericNarrativeEventsDatabase : NarrativeEventsDatabase
{
    public EventData[] narrativeEvents = [];

    public override IReadOnlyList<EventData> GetAllEvents() => narrativeEvents;
}

public class GenericNarrativeItemsDatabase : NarrativeItemsDatabase
{
    public sealed class ClothingItemData : ItemData
    {
        public Sprite? clothingSprite;
    }

    public const string ClothingItemType = "Clothing";

    public static readonly IReadOnlyList<string> AllItemTypesConst = [ClothingItemType];

    public ClothingItemData[] narrativeClothingItems = [];

    public override List<ItemData> AllItems => [.. narrativeClothingItems];

    public override IReadOnlyList<string> AllItemTypes => AllItemTypesConst;
}
