namespace Backend.Client;

/// <summary>
/// How the game and the server name a garment. The skins "Hats/F-hat-03" and "HatHair/F-hathair-01" make up the style
/// "F-hat-03_F-hathair-01", which is the item "StylItm-AccessoryHat-F-hat-03_F-hathair-01" in the catalogue and in inventories.
/// </summary>
public static class GarmentIds
{
    public const string ItemPrefix = "StylItm", ItemClass = "style-item";

    public static string StyleOf(IEnumerable<string?> skins) =>
        string.Join('_', skins.Where(skin => !string.IsNullOrEmpty(skin)).Select(skin => skin!.Split('/')[^1]));

    public static string ItemOf(string slot, string styleId)
    {
        // One shoulder bag is sold under the slot of the other bags.
        if ((slot, styleId) == ("AccessoryBag_Shoulder", "F-FPK-06-bag")) slot = "AccessoryBag";
        return $"{ItemPrefix}-{slot}-{styleId}";
    }
}
