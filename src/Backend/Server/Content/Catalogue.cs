using Backend.Client;
using Backend.Transport;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <summary>Everything that can be owned: the items in server/catalogue, then the garments, then the furniture.</summary>
sealed class Catalogue
{
    readonly Dictionary<string, Product> byId = [];

    public Catalogue(ContentFiles files)
    {
        var entries = files.List("server/catalogue").SelectMany(path => files.Read(path).Items);
        var written = entries.Select(entry => entry.As<Product>() with { Source = entry });
        Items = [.. written, .. PeopleFiles.ReadGarments(files), .. RoomFiles.Read(files)];
        foreach (var item in Items)
            if (!byId.TryAdd(item.ItemId, item)) throw item.Source.Fault($"{item.ItemId} is already in {byId[item.ItemId].Source.File}.");
        Served = new(JArray.FromObject(Items.Select(item => item.ForGame()), Wire.Serializer));
    }

    public IReadOnlyList<Product> Items { get; }
    public ServedJson Served { get; }

    public Product? Find(string itemId) => byId.GetValueOrDefault(itemId);
}

/// <summary>An item of the catalogue, as defined in its file.</summary>
sealed record Product(
    string ItemId, string ItemClass, bool IsStackable = false, CatalogItemConsumable? Consumable = null,
    Dictionary<string, uint>? VirtualCurrencyPrices = null, CatalogItemBundle? Bundle = null, JObject? CustomData = null)
{
    [JsonIgnore]
    public ContentJson Source { get; init; } = null!;

    /// <summary>A bundle that is consumed when unpacked can be obtained again; any other stays, to show that it is owned.</summary>
    public bool IsOwnedOnce => Bundle != null ? Consumable == null : !IsStackable;

    /// <summary>The list price in real money; null if the item isn't sold for it.</summary>
    public int? PriceInCents => CustomData?.Int("price_cents") is > 0 and var cents ? cents : null;

    /// <summary>A bundle's contents: amounts by currency code or item id.</summary>
    public IEnumerable<KeyValuePair<string, int>> Contents => (Bundle?.BundledVirtualCurrencies ?? [])
        .Select(money => KeyValuePair.Create(money.Key, (int)money.Value))
        .Concat((Bundle?.BundledItems ?? []).CountBy(id => id));

    public int AmountOf(string id) => Contents.Where(part => part.Key == id).Sum(part => part.Value);

    public CatalogItem ForGame() => new()
    {
        ItemId = ItemId,
        ItemClass = ItemClass,
        IsStackable = IsStackable,
        Consumable = Consumable,
        VirtualCurrencyPrices = VirtualCurrencyPrices,
        Bundle = Bundle,
        CustomData = CustomData?.ToText(),
    };
}

/// <summary>Turns every piece of furniture in the rooms' files into an item, including free ones.</summary>
static class RoomFiles
{
    public const string ItemClass = "environment-item";

    sealed record Style(string Id, uint Price = 0, string? Currency = null);

    public static IEnumerable<Product> Read(ContentFiles files) =>
        from room in files.List("rooms").Select(files.Read)
        from place in room.Find("places")?.Items ?? []
        from style in place["styles"].Items
        select Describe(style, room["roomID"].As<int>(), place["category"].As<int>());

    /// <summary>The number that the game saves for a piece. Two hashes take turns with the id's pairs of characters.</summary>
    public static int HashOf(string id)
    {
        int first = 352654597, second = first;
        for (int at = 0; at < id.Length; at += 4)
        {
            first = Mix(first, at);
            if (at + 2 < id.Length) second = Mix(second, at + 2);
        }
        return first + second * 1566083941;

        int Mix(int lane, int at) => ((lane << 5) + lane + (lane >> 27)) ^ (id[at] | (at + 1 < id.Length ? id[at + 1] << 16 : 0));
    }

    static Product Describe(ContentJson entry, int room, int category)
    {
        var style = entry.As<Style>(isOwnFormat: false);
        return new(style.Id, ItemClass)
        {
            VirtualCurrencyPrices = style.Price > 0 ? new() { [style.Currency ?? Currency.Coins] = style.Price } : null,
            CustomData = new() { ["roomID"] = room, ["category"] = category },
            Source = entry,
        };
    }
}

/// <summary>Makes garments from the styles in the wardrobe, and a neighbour's looks from the cast.</summary>
static class PeopleFiles
{
    const string StylesFile = "people/CreatorStylesContents.json", CastFile = "people/CreatorCharacters.json";

    sealed record Style(JObject StyleSkinValues, uint CurrencyCost = 0, string? CurrencyType = null, bool IsBundleItem = false);

    sealed record Character(string CharacterName, string RigTypeId, JObject AppliedSkinsPerCustomisationCategory);

    /// <summary>Garments that are sold or won. A style without an item belongs to everybody.</summary>
    public static IEnumerable<Product> ReadGarments(ContentFiles files) =>
        from rig in files.Read(StylesFile)["saveDataPerRig"].Members
        from slot in rig.Json["stylesContentsSaveData"]["stylesPerCustomisationCategory"].Members
        from entry in slot.Json.Items
        let style = entry.As<Style>(isOwnFormat: false)
        where style.CurrencyCost > 0 || style.IsBundleItem
        select Describe(slot.Name, style, entry);

    public static Dictionary<string, string> ReadLooks(ContentFiles files, IEnumerable<string> actors) =>
        files.Read(CastFile)["characters"].Items
            .Select(entry => entry.As<Character>(isOwnFormat: false))
            .IntersectBy(actors, character => character.CharacterName)
            .ToDictionary(character => character.CharacterName, character => AsSaved(character).ToText());

    static JObject AsSaved(Character character) => new()
    {
        ["characterRigType"] = character.RigTypeId,
        ["SkinDetailsDictForCurrentRig"] = character.AppliedSkinsPerCustomisationCategory,
    };

    static Product Describe(string slot, Style style, ContentJson entry)
    {
        var skins = style.StyleSkinValues.PropertyValues().Select(skin => (skin as JObject)?.Text("skinName"));
        return new(GarmentIds.ItemOf(slot, GarmentIds.StyleOf(skins)), GarmentIds.ItemClass)
        {
            VirtualCurrencyPrices = style.CurrencyCost > 0 ? new() { [CodeOf(style, entry)] = style.CurrencyCost } : null,
            CustomData = new() { ["styleSkinValues"] = style.StyleSkinValues },
            Source = entry,
        };
    }

    static string CodeOf(Style style, ContentJson entry) => style.CurrencyType switch
    {
        "COINS" => Currency.Coins,
        "COIN TOKENS" => Currency.Credits,
        _ => throw entry.Fault("A style with a cost needs the currencyType \"COINS\" or \"COIN TOKENS\"."),
    };
}
