using Larkspur.Events;
using Larkspur.GameFramework;
using Newtonsoft.Json.Linq;
using Veyra.Ads;
using Veyra.Analytics;
using Veyra.Core;
using Veyra.Events;
using Veyra.Store;

namespace Veyra.Tests.Selling;

public sealed class AnalyticsTests : StoreTest
{
    static List<JObject> Lines(string name) =>
        [.. File.ReadLines(AnalyticsManager.FilePath).Select(JObject.Parse).Where(line => (string?)line["name"] == name)];

    [Fact]
    public void The_analytics_file_records_a_purchase_without_names_or_secrets()
    {
        StartGame(new Player { Core = new { FirstName = "Philippa" } });
        Service.Get<IStoreService>().Purchase("vx_coinpack_two").Forget();
        Rest();
        Choose("Take it");
        EventManager.Fire(this, new PlayerNameSavedEvent());
        AnalyticsManager.ReportException(new InvalidOperationException("Mis-match, token=abc123\nLocal Contents: Philippa"));

        var credits = Assert.Single(Lines("hcEvent"))["fields"]!;
        Assert.Equal(("SOURCE", 55, "vx_coinpack_two"), ((string?)credits["mode"], (int?)credits["amount"], (string?)credits["source"]));
        VeyraServerSettings.Settings.ErrorReportingEnabled = false;
        AnalyticsManager.ReportException(new InvalidOperationException("Unwanted"));
        Assert.Single(Lines("crashReport"));
        string file = File.ReadAllText(AnalyticsManager.FilePath);
        Assert.DoesNotContain(["Philippa", "abc123", "pretend:", Device.Id], file.Contains);
    }

    [Fact]
    public void A_full_analytics_file_is_rotated_and_an_unwritable_one_only_logs_a_warning()
    {
        string path = Path.Combine(AppFolders.Data, "lines.jsonl");
        var file = new AnalyticsFile(path, fullAtBytes: 10);
        foreach (string line in "first second third fourth fifth".Split(' ')) file.Append(() => line);
        Assert.Equal(["third", "fourth"], File.ReadAllLines(file.OldPath));
        Assert.Equal(["fifth"], File.ReadAllLines(path));

        var unwritable = new AnalyticsFile(AppFolders.Data);
        unwritable.Append(() => "lost");
        unwritable.Append(() => "lost too");
        Assert.Equal([LogKind.Warning], Log.Select(line => line.Kind).Where(kind => kind != LogKind.Info));
    }

    [Fact]
    public void Ads_between_levels_spare_new_and_paying_players_and_keep_a_cooldown()
    {
        const AdPlacement AfterLevel = AdPlacement.Match3EORInterstitial;
        StartGame(new Player());
        var ads = Service.Get<IVeyraAdsService>();
        var remote = Service.Get<IRemoteConfigService>().ConfigValues;
        remote["interstitial_ads_level_cooldown"] = 60;
        Step(1, 61);
        Now += TimeSpan.FromDays(5);
        Assert.False(ads.InterstitialAdAvailable(AfterLevel));
        remote["interstitial_ads_enabled"] = true;
        Assert.True(ads.InterstitialAdAvailable(AfterLevel));

        // No ads for a new account, nor for a while after any other ad.
        Now -= TimeSpan.FromDays(1);
        Assert.False(ads.InterstitialAdAvailable(AfterLevel));
        Now += TimeSpan.FromDays(1);
        Assert.True(Await(ads.ShowRewardAd(AdPlacement.Match3DoubleReward)));
        Assert.False(ads.InterstitialAdAvailable(AfterLevel));
        Assert.Equal(["OPENED", "REWARD_SUCCEEDED"], Lines("adEvent").Select(line => (string?)line["fields"]!["status"]));

        // Nor for somebody who has paid.
        Step(1, 61);
        Assert.True(ads.InterstitialAdAvailable(AfterLevel));
        User.CoreData.TotalCoinTokensPurchased = 2000;
        Assert.False(ads.InterstitialAdAvailable(AfterLevel));
    }
}
