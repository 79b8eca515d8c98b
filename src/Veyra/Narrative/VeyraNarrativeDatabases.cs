using Larkspur.Localisation;

namespace Veyra.StoryScenes;

/// <summary>The cast, with all that the game's screens show of them.</summary>
public sealed class NarrativeActorDatabaseOverride : NarrativeActorDatabase
{
    public enum SpecialCharacterType { NotSpecial = 0, PlayerCharacter = 1, NoraVane = 2, Judge = 3 }

    public sealed class OverrideCharacterData : CharacterData
    {
        /// <summary>Their name in screenplays.</summary>
        public string scriptName = "";

        /// <summary>Their id in the character creator; empty for those who only have a picture.</summary>
        public string creatorCharacterId = "";

        public SpecialCharacterType specialCharacterType;
        public Sprite? phoneIcon;
        public AssetReference<Sprite> characterIcon = new(), mainMenuTaskButtonCharacterIcon = new();
        public LocID characterFullName = 0, loadingScreenBio = 0;
        public string loadingScreenCharacterIconAddress = "", loadingScreenEnvironmentId = "";

        /// <summary>Never on stage: only on the phone.</summary>
        public bool isHeardOnly;

        /// <summary>Drawn as a flat picture, not as a figure.</summary>
        public bool isSpriteCharacter;

        public string spriteCharacterId = "";
    }

    public OverrideCharacterData[] narrativeCharacters = [];

    public override CharacterData? PlayerCharacter =>
        Array.Find(narrativeCharacters, static character => character.specialCharacterType == SpecialCharacterType.PlayerCharacter);

    public override IReadOnlyList<CharacterData> GetAllCharacters() => narrativeCharacters;

    public IReadOnlyList<OverrideCharacterData> GetAllCharactersAsVeyraCharacters() => narrativeCharacters;

    public OverrideCharacterData? GetCharacterDataAsVeyraCharacter(string? characterId) =>
        GetCharacterData(characterId) as OverrideCharacterData;
}

/// <summary>The story's items, by type.</summary>
public class NarrativeItemsDatabaseOverride : NarrativeItemsDatabase
{
    public sealed class ClothingItemData : ItemData
    {
        public string styleId = "";
    }

    public sealed class EvidenceItemData : ItemData;

    public sealed class MiscItemData : ItemData;

    public sealed class DecorItemData : ItemData
    {
        public string backendCatalogId = "";
    }

    public const string ClothingItemType = "Clothing", EvidenceItemType = "Evidence", MiscItemType = "Misc", DecorItemType = "Decor";

    public static readonly IReadOnlyList<string> AllItemTypesConst = [ClothingItemType, EvidenceItemType, MiscItemType, DecorItemType];

    public ClothingItemData[] narrativeClothingItems = [];
    public EvidenceItemData[] evidenceItems = [];
    public MiscItemData[] miscItems = [];
    public DecorItemData[] decorItems = [];

    public override List<ItemData> AllItems => [.. narrativeClothingItems, .. evidenceItems, .. miscItems, .. decorItems];

    public override IReadOnlyList<string> AllItemTypes => AllItemTypesConst;
}

/// <summary>The characters whom the loading screen can introduce in each chapter without spoilers.</summary>
public sealed class LoadScreenCharactersDatabase : SettingsAsset
{
    public sealed class ActorsForStoryChapter
    {
        public string[] actors = [];
    }

    public ActorsForStoryChapter[] actorsPerStoryChapter = [];

    public string[] GetCharactersForChapter(int chapter) => actorsPerStoryChapter.ElementAtOrDefault(chapter)?.actors ?? [];
}
