namespace Backend.Tests;

/// <summary>Mistakes in the server's content are reported with their file, before any player meets them.</summary>
public sealed class ContentTests
{
    const string Settings = ServerContent.SettingsFile, Gifts = "server/catalogue/gifts.json", Store = "server/catalogue/store.json";
    const string Events = "progressionEventSettings.progressionEvents";

    [Theory]
    [InlineData(Settings, "livesSettings", "{}", "RechargeLivesCost")]
    [InlineData(Settings, "maxMatch3Level", "'many'", "many")]
    [InlineData(Settings, "maxMatch3Level", "11", "cost 12 stars")]
    [InlineData(Settings, "goalSettings.prizes[0].prizes[1]", "'vx_gift_rocket'", "vx_gift_rocket is neither")]
    [InlineData(Settings, Events + "[0].eventArchetypeGroup", "'Cascade'", "Exhibits needs the eventArchetypeGroup")]
    [InlineData(Settings, Events + "[2].eventDuration", "0", "CourtTerm needs a schedule")]
    [InlineData(Settings, Events + "[1].progressionEventTiers[1].eventDecorations[0].decorationHash", "7", "for ENV_APT01_V02_EventItem1")]
    [InlineData(Gifts, "[0]", "{ItemId: 'a', ItemClass: 'gift', Bundel: {}}", "Bundel")]
    [InlineData(Gifts, "[1].ItemId", "'booster_bomb'", "is already in server/catalogue/boosters.json")]
    [InlineData(Gifts, "[0].Bundle", "{BundledItems: ['vx_gift_coins_050']}", "contains itself")]
    [InlineData(Store, "[6].Bundle", "{BundledItems: ['vx_bundle_graduate']}", "contains the hidden vx_bundle_graduate")]
    [InlineData(Store, "[0].CustomData.loc_id", "'Missing'", "No table has the text Missing")]
    [InlineData(ServerContent.PromoCodesFile, "[0].code", "'ticket7'", "is there twice")]
    [InlineData(ServerContent.NeighboursFile, "[0].id", "'inez'", "Nobody in the cast")]
    [InlineData(ServerContent.StoryFile, "levels.30.pays", "{booster_glue: 1}", "booster_glue")]
    public void A_mistake_in_the_server_content_is_reported_with_its_file(string file, string path, string value, string words)
    {
        IReadOnlyList<ServerContentException> faults;
        try
        {
            var content = ServerTest.Content.With(file, json => json.SelectToken(path)!.Replace(JToken.Parse(value)));
            faults = content.FindFaults(hasText: id => id != "Missing");
        }
        catch (ServerContentException fault) { faults = [fault]; }
        Assert.Contains(words, Assert.Single(faults).Fault);
        Assert.Equal(file, faults[0].File);
    }

    [Fact]
    public void Clothes_cost_their_wardrobe_price_and_free_ones_are_not_in_the_catalogue()
    {
        var catalogue = ServerTest.Content.Catalogue;
        Assert.Equal(150u, catalogue.Find("StylItm-ClothingTop-F-top-03")!.VirtualCurrencyPrices!["CN"]);
        Assert.Null(catalogue.Find("StylItm-ClothingTop-F-top-14")!.VirtualCurrencyPrices);
        Assert.Null(catalogue.Find("StylItm-ClothingTop-F-top-01"));
    }
}
