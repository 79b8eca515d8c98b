using Backend.Client;
using Veyra.Core;
using static Veyra.StoryScenes.NarrativeActorDatabaseOverride;

namespace Veyra.StoryScenes;

/// <summary>Looks up the names used in screenplays. An unknown name is an error in its statement.</summary>
sealed class StoryNames
{
    public const string OutfitsAddress = "stories/outfits", PlacePrefix = "PF_Env_";

    /// <summary>Stands for the home that the player currently lives in.</summary>
    public const string Home = "Home", FirstHome = "Home_1";

    /// <summary>The flag of players who have moved to the canal, and their home there.</summary>
    public const string MovedFlag = "home_canal", SecondHome = "Home_2";

    readonly NarrativeActorDatabaseOverride cast =
        ContentCatalogue.Load<NarrativeActorDatabaseOverride>(NarrativeAssetsService.ActorsAddress);
    readonly NarrativeEnvironmentsDatabase places =
        ContentCatalogue.Load<NarrativeEnvironmentsDatabase>(NarrativeAssetsService.EnvironmentsAddress);

    public string PlayerId => cast.PlayerCharacter!.characterId;

    NarrativeItemsDatabase Items => field ??= ContentCatalogue.Load<NarrativeItemsDatabase>(NarrativeAssetsService.ItemsAddress);

    StoryOutfits Outfits => field ??= ContentCatalogue.Load<StoryOutfits>(OutfitsAddress);

    public OverrideCharacterData? FindActor(string name) => Array.Find(cast.narrativeCharacters, actor => actor.scriptName == name);

    public OverrideCharacterData Actor(Statement at, string name) =>
        FindActor(name) ?? throw at.Unknown(name, "an actor", cast.narrativeCharacters.Select(actor => actor.scriptName));

    public NarrativeEnvironmentsDatabase.EnvironmentData Place(Statement at, string name) => places.GetEnvironmentData(PlacePrefix + name)
        ?? throw at.Unknown(name, "a place",
            places.GetAllEnvironments().Select(place => place.environmentId[PlacePrefix.Length..]).Append(Home));

    public NarrativeItemsDatabase.ItemData Item(Statement at, string id) =>
        Items.GetItemData(id) ?? throw at.Unknown(id, "an item that any scene declares", Items.AllItems.Select(item => item.itemId));

    public StoryOutfits.Outfit Outfit(Statement at, string name) =>
        Outfits.outfits.GetValueOrDefault(name) ?? throw at.Unknown(name, "an outfit", Outfits.outfits.Keys);
}

/// <summary>The clothes that scenes offer, lend and give, by their names in screenplays.</summary>
public sealed class StoryOutfits : SettingsAsset
{
    /// <summary>Garment ids by slot. The first garment determines the price and the icon.</summary>
    public sealed class Outfit
    {
        public Dictionary<string, string> female = [], male = [];

        public NarrativeTrackingService.IndividualStyleInfo[] FemaleStyles => StylesOf(female);

        public NarrativeTrackingService.IndividualStyleInfo[] MaleStyles => StylesOf(male);

        public IEnumerable<Reward> AsRewards() => female.Concat(male).Select(worn => new Reward
        {
            Type = RewardType.CharacterStyle, Id = worn.Value, BackendID = GarmentIds.ItemOf(worn.Key, worn.Value), Amount = 1,
        });

        static NarrativeTrackingService.IndividualStyleInfo[] StylesOf(Dictionary<string, string> slots) =>
            [.. slots.Values.Select(style => new NarrativeTrackingService.IndividualStyleInfo { styleId = style })];
    }

    public Dictionary<string, Outfit> outfits = [];
}

/// <summary>The items that screenplays declare with "@item".</summary>
public sealed class ScreenplayItemsDatabase : NarrativeItemsDatabaseOverride
{
    /// <summary>The folder with a picture of each item, named after its id.</summary>
    public string pictures = "";

    protected override void OnLoaded()
    {
        Dictionary<string, ItemData> items = [];
        foreach (var play in Screenplay.LoadAll())
            foreach (var declaration in play.FindAll("@item"))
            {
                var item = Read(play, declaration);
                if (!items.TryAdd(item.itemId, item)) throw declaration.Fault($"{item.itemId} is declared twice in the story.");
            }
        evidenceItems = [.. items.Values.OfType<EvidenceItemData>()];
        miscItems = [.. items.Values.OfType<MiscItemData>()];
    }

    ItemData Read(Screenplay play, Statement declaration)
    {
        if (declaration.Words is not [var id, var kind]) throw declaration.Unlike("@item ticket_7 Misc: Ticket 7 #6");
        if (declaration.Block is not [{ Keyword: "@caption" } caption])
            throw declaration.Fault("An item has one \"@caption: words #7\" below it.");
        if (!ContentCatalogue.Has<Sprite>($"{pictures}/{id}"))
            throw declaration.Fault($"The item has no picture: add {pictures}/{id}.svg.");
        bool isEvidence = declaration.OneOf(kind, "a kind of item", [EvidenceItemType, MiscItemType]) == EvidenceItemType;
        ItemData item = isEvidence ? new EvidenceItemData() : new MiscItemData();
        (item.itemId, item.itemName, item.unlockMessage) = (declaration.OwnName(id), play.IdOf(declaration), play.IdOf(caption));
        item.itemIcon = ContentCatalogue.Load<Sprite>($"{pictures}/{id}");
        return item;
    }
}

/// <summary>The flags that the screenplays set.</summary>
public sealed class ScreenplayEventsDatabase : GenericNarrativeEventsDatabase
{
    protected override void OnLoaded()
    {
        var flags = Screenplay.LoadAll().SelectMany(play => play.FindAll("@set")).SelectMany(statement => statement.Words).Distinct();
        narrativeEvents = [.. flags.Select(flag => new EventData { eventId = flag })];
    }
}
