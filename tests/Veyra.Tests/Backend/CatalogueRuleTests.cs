using Larkspur.GameFramework;
using Newtonsoft.Json.Linq;
using Veyra.Server;
using static Veyra.Server.ServerService;

namespace Veyra.Tests.Adapters;

public sealed class CatalogueRuleTests : PlayedGameTest
{
    static BackendCatalogItem Ruled(string customData)
    {
        var item = new BackendCatalogItem(new() { ItemId = "ruled", CustomData = customData });
        CatalogFilterService.ApplyItemOverrides(item, force: true);
        return item;
    }

    static bool Holds(string requirement) => Ruled($"{{'OV_test': {{'req': {requirement}, 'held': true}}}}").CustomData.ContainsKey("held");

    [Fact]
    public void Catalogue_rules_are_evaluated_against_the_players_progress()
    {
        StartGame(new Player { Level = 25, Chapter = 1, Items = { ["vx_bundle_graduate"] = 1 }, Core = new { TotalRMSpend = 499 } });
        Service.Get<CatalogFilterService>().RecordViewedItem(CatalogFilterService.StoreViewedItemId);
        Now += TimeSpan.FromHours(1);
        (string Requirement, bool Holds)[] cases =
        [
            ("'Match3>=25'", true), ("'Match3>25'", false), ("'match3%5==0'", true), ("'Test_7%0==7'", true), ("'Test_-7%3==-1'", true),
            ("['Match3>10', 'Spent==0']", false), ("'Spent==0||Chapter=1'", true), ("''", true), ("[]", true),
            ("'Match3>99 || Chapter=1'", false),            // spaces count: the second kind is unknown
            ("'Level>3'", true), ("'Match3 10'", false),    // an unknown kind is ignored; without an operator, nothing matches
            ("'B_vx_bundle==true'", true), ("'B_vx_bundle===true'", false), ("'B_vx_bundle_noravane!=true'", true), ("'BA==true'", true),
            ("'BT_vx_bundle_graduate>=3600'", true), ("'BT_==-1'", true), ("'SV>=3600'", true), ("'SV>3700'", false), ("'BVT_==-1'", true),
            ("'BH_vx_bundle_noravane==true'", true), ("'BH_vx_bundle_starterpack==true'", false),
            ("'AB_missing=='", true), ("'AB_missing==b'", false), ("'AB_lto_enabled==true'", true),
            ("'Time>2026-03-04 12:30'", true), ("'Time>2026-03-04T12:30-02:00'", false), ("'Time>soon'", false),
        ];
        Assert.DoesNotContain(cases, one => Holds(one.Requirement) != one.Holds);
    }

    [Theory]
    [InlineData("7", "Invalid requirement token type"), InlineData("'Test_1=>3'", "Invalid operator string '=>'")]
    [InlineData("'Test_1%x==1'", "Failed to parse modulo"), InlineData("'Test_1==one'", "Unable to parse requirement number one")]
    [InlineData("'TestBool_true>false'", "Remote config requirement must use")]
    public void A_malformed_catalogue_rule_throws_an_error(string requirement, string message) =>
        Assert.StartsWith(message, Assert.Throws<FormatException>(() => Holds(requirement)).Message);

    [Fact]
    public void The_catalogue_override_with_the_highest_priority_wins_until_a_reset()
    {
        var item = Ruled("""
            { 'hidden': true, 'poss': 1, 'OV_late': { 'req': '', 'ovpri': 2, 'poss': 2.9 },
              'OV_early': { 'req': '', 'poss': 7, 'hidden': null } }
            """);
        Assert.True(item.GetShopPosition(out int position));
        Assert.Equal((2, false), (position, CatalogFilterService.IsItemHidden(item)));
        item.ResetCustomDataOverrides();
        Assert.True(CatalogFilterService.IsItemHidden(item));
    }

    [Theory]
    [InlineData("coinpack", 1998, 498, 4, "b"), InlineData("coinpack", 1998, 499, 4, "a"), InlineData("coinpack", 3000, 1000, 3, "c")]
    [InlineData("LTO_Bundle", 0, 999, 1, "b"), InlineData("LTO_Bundle", 0, 3999, 1, "d"), InlineData("bundle", 0, 0, 0, "")]
    public void A_players_spending_selects_the_catalogue_variant(string itemClass, int total, int highest, int purchases, string variant)
    {
        StartGame(new Player { Core = new { TotalRMSpend = total, HighestRMSpend = highest, TotalItemsPurchased = purchases } });
        var remote = Service.Get<Veyra.Core.IRemoteConfigService>().ConfigValues;
        (remote["currency_pack_variants"], remote["lto_price_segmentation_enabled"]) = (true, false);
        var available = "abcd".Where(letter => CatalogFilterService.CatalogItemABVariantAvailable(new BackendCatalogItem(
            new() { ItemClass = itemClass, CustomData = new JObject { ["ab_variant"] = $"{char.ToUpperInvariant(letter)}" }.ToString() })));
        Assert.Equal(variant, string.Concat(available));
    }

    [Fact]
    public void The_time_limit_of_a_bundle_does_not_run_while_it_is_hidden()
    {
        const string Bundle = "vx_bundle_starterpack_initial";
        StartGame(new Player { Level = 20 });
        IsItemViewable(Bundle);
        Assert.Null(GetCatalogItem(Bundle));

        Now += TimeSpan.FromDays(10);
        User.CoreData.Match3Level = 21;
        var filter = Service.Get<CatalogFilterService>();
        filter.OverrideCatalog();
        Assert.Equal(Now.AddDays(3), filter.GetItemExpiryTime(Bundle, startViewTimer: true));
    }
}
