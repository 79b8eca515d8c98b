using Newtonsoft.Json;
using Veyra.Core;

namespace Veyra.Tests.Core;

/// <summary>The game's tuning settings, as sent by a server and as stored in the content.</summary>
public sealed class VeyraServerSettingsTests : GameTest
{
    static VeyraServerSettings Publish(string json)
    {
        var settings = SettingsAsset.Create<VeyraServerSettings>();
        JsonConvert.PopulateObject(json, settings);
        VeyraServerSettings.UpdateSettings(settings);
        return settings;
    }

    [Fact]
    public void Server_settings_cannot_be_read_before_they_are_downloaded()
    {
        Assert.False(VeyraServerSettings.SettingsLoaded);
        Assert.Equal("General settings have not been downloaded.",
            Assert.Throws<InvalidOperationException>(() => VeyraServerSettings.Settings).Message);
    }

    [Fact]
    public void Settings_omitted_by_the_server_keep_their_defaults()
    {
        var settings = Publish("""
            {
              "LivesSettings": { "RechargeTime": 60 }, "NewUpdateSettings": { "UpdateDescLocId": { "locId": 7 } },
              "ProgressionEventSettings": { "progressionEvents": [
                { "EventID": "plain" },
                { "EventID": "season", "ClassName": "Veyra.Core.ProgressionEventSettings+SeasonPassEvent",
                    "GrandPrizeRepeatPoints": 5, "EventStartTime": "2024-01-05T18:00:00Z" },
                { "EventID": "foreign", "ClassName": "System.IO.FileInfo" }, { "EventID": "unfit", "ClassName": "Veyra.Core.Reward" }] }
            }
            """);
        Assert.Equal((60, 500, 7), (settings.LivesSettings.RechargeTime, settings.LivesSettings.RechargeLivesCost,
            settings.NewUpdateSettings.UpdateDescLocId.locId));
        var events = settings.ProgressionEventSettings;
        Assert.Equal(5, Assert.IsType<ProgressionEventSettings.SeasonPassEvent>(events.FindEvent("season")).GrandPrizeRepeatPoints);
        Assert.Equal("2024-01-05T18:00:00Z", events.FindEvent("season")!.EventStartTime);
        Assert.All(["plain", "foreign", "unfit"],
            id => Assert.Equal(typeof(ProgressionEventSettings.ProgressionEvent), events.FindEvent(id)!.GetType()));
        string written = JsonConvert.SerializeObject(events);
        Assert.Contains("+SeasonPassEvent\"", written);
        Assert.Equal(written, JsonConvert.SerializeObject(JsonConvert.DeserializeObject<ProgressionEventSettings>(written)));
    }

    /// <summary>With the defaults alone, the game would have no lives, prices or boosters.</summary>
    [Fact]
    public void The_games_own_settings_fit_its_content()
    {
        var settings = ContentCatalogue.Load<VeyraServerSettings>("settings/server-settings");
        int levels = 0;
        while (ContentCatalogue.Has<SettingsAsset>($"level_{levels + 1}")) levels++;
        Assert.True(levels == settings.MaxMatch3Level,
            $"There are {levels} levels: set maxMatch3Level in content/settings/server-settings.json to that.");
        Assert.False(settings.DebugToolsEnabled);
        Assert.True(settings.LivesSettings is { RechargeUntilLives: > 0, RechargeTime: > 0 });
        Assert.True(settings.Match3Settings is { TurnsPerEORBomb: > 0, HomingBoosterSpawnCount: > 0, RocketBoosterSpawnCount: > 0,
            BombBoosterSpawnCount: > 0, RainbowBombBoosterSpawnCount: > 0 });
        Assert.NotEmpty(settings.Match3Settings.ContinueCosts);
        Assert.Equal(3, settings.Match3Settings.StreakRewards.Count);
        Assert.Equal(settings.MaxChapter + 1, settings.NarrativeSettings.Chapters.Count);
        Assert.Equal(0, settings.EndlessModeSettings.GetDifficultyIncrease(1));
    }

    /// <summary>
    /// The server has no access to the game's classes, so it has its own copy of the hash under which furniture is saved.
    /// </summary>
    [Theory]
    [InlineData("ENV_APT01_V01_Rug"), InlineData("ENV_APT01_V01_Wall")]
    [InlineData("ENV_APT01_V01_Couch"), InlineData("ENV_APT01_V01_Window")]
    public void Server_and_game_compute_the_same_hash_for_furniture(string id) =>
        Assert.Equal(Larkspur.Utilities.Helpers.GetStringHashCode(id), Backend.Server.RoomFiles.HashOf(id));

    [Theory]
    [InlineData(0, 0), InlineData(99, 0), InlineData(100, 1), InlineData(599, 2), InlineData(600, 3), InlineData(9999, 3)]
    public void Reputation_determines_the_highest_rank_reached(int reputation, int rank)
    {
        var narrative = new NarrativeSettings { ReputationRanks = [100, 300, 600] };
        Assert.Equal(rank, narrative.GetRankFromReputation(reputation));
        Assert.True(narrative.GetReputationFromRank(rank) <= reputation);
        Assert.Equal((0, 600, 600),
            (narrative.GetReputationFromRank(-1), narrative.GetReputationFromRank(3), narrative.GetReputationFromRank(9)));
        Assert.Equal((0, 0), (new NarrativeSettings().GetRankFromReputation(reputation), new NarrativeSettings().GetReputationFromRank(2)));
    }

    [Theory]
    [InlineData(null, 9, 300), InlineData(null, 10, 200), InlineData(null, 50, 200), InlineData("late", 4, -1), InlineData("late", 5, 7)]
    [InlineData("unknown", 9, 300), InlineData("empty", 9, 300)]
    public void The_pause_between_advertisements_depends_on_level_and_variant(string? variant, int level, int seconds)
    {
        var settings = Publish("""
            { "AdSettings": {
              "InterstitialAdCooldownControlVariant": { "cooldowns": [{ "startLevel": 0, "cooldownSeconds": 300 },
                  { "startLevel": 10, "cooldownSeconds": 200 }, { "startLevel": 10, "cooldownSeconds": 100 }] },
              "InterstitialAdCooldownVariants": [{ "VariantName": "empty" },
                  { "VariantName": "late", "Cooldowns": { "cooldowns": [{ "startLevel": 5, "cooldownSeconds": 7 }] } }] } }
            """).AdSettings;
        Assert.Equal(seconds, settings.GetInterstitialAdCooldownVariant(variant)!.GetCooldownSeconds(level));
    }

    [Theory]
    [InlineData(4, 0), InlineData(5, 1), InlineData(10, 2), InlineData(19, 2), InlineData(20, 3)]
    public void Endless_levels_become_harder_in_steps(int level, int steps) =>
        Assert.Equal(steps, new EndlessModeSettings { DifficultyLevels = [5, 10, 20] }.GetDifficultyIncrease(level));

    [Fact]
    public void An_unknown_apartment_type_is_named_in_the_error()
    {
        Publish("""{ "EnvironmentSettings": { "ApartmentsSettings": [{ "ApartmentType": 2, "Cost": 120, "Arrangement": 1 }] } }""");
        var flat = EnvironmentSettings.GetApartmentData(EnvironmentSettings.ApartmentType.Level2);
        Assert.Equal((120, 2, 1), (flat.Cost, flat.GetApartmentTypeID(), flat.GetHomeIndex()));
        var error =
            Assert.Throws<InvalidOperationException>(() => EnvironmentSettings.GetApartmentData(EnvironmentSettings.ApartmentType.Current));
        Assert.Equal("Unable to find apartment type in server settings: Current", error.Message);
    }
}
