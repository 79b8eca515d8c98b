using System.Globalization;
using Larkspur.GameFramework;
using Veyra.Core;

namespace Veyra.Tests.Core;

/// <summary>What remote values decide, and what the server's clock decides.</summary>
public sealed class RemoteValueTests : PlayedGameTest
{
    static Dictionary<string, RemoteConfigValue> Values => Service.Get<IRemoteConfigService>().ConfigValues;

    [Theory]
    [InlineData(" TRUE ", true, 0, 0), InlineData("1", false, 1, 1), InlineData("2.5", false, 0, 2.5), InlineData(" -7 ", false, -7, -7),
        InlineData(null, false, 0, 0)]
    public void A_remote_text_value_can_be_read_as_a_boolean_or_a_number(string? text, bool truth, long whole, double number)
    {
        RemoteConfigValue value = text;
        Assert.Equal((truth, whole, number), (value.BooleanValue, value.LongValue, value.DoubleValue));
        Assert.Equal(("false", ""), (((RemoteConfigValue)false).StringValue, default(RemoteConfigValue).ToString()));
    }

    [Theory]
    [InlineData("b", "B"), InlineData("C", ""), InlineData(null, "")]
    public void A_template_shows_the_variant_chosen_by_a_remote_value(string? value, string shown)
    {
        StartGame();
        if (value != null) Values["layout"] = value;
        string folder = Directory.CreateTempSubdirectory("ab-").FullName;
        File.WriteAllText($"{folder}/ab.xml", """
            <Object>
              <ABSceneBehaviour eventType="WhenEnabled" ABConfigVar="layout"><ABStates>
                <Item ABValue="B" activeSceneObjects="#B, #Both" /><Item ABValue="" activeSceneObjects="#Plain, #Both" />
              </ABStates></ABSceneBehaviour>
              <Object name="B" /><Object name="Plain" /><Object name="Both" active="false" />
            </Object>
            """);
        ContentCatalogue.Open(folder);
        var made = ContentCatalogue.Load<SceneObject>("ab").Instantiate();
        Directory.Delete(folder, recursive: true);
        var active = made.Transform.Children.Where(child => child.Object.ActiveSelf).Select(child => child.Object.Name);
        Assert.Equal([shown == "" ? "Plain" : shown, "Both"], active);
    }

    [Theory]
    [InlineData("B", "b"), InlineData("", "plain"), InlineData("C", "plain"), InlineData(null, "plain")]
    public void The_players_variant_selects_the_remote_version_of_a_level(string? variant, string path)
    {
        StartGame();
        if (variant != null) Values["match3_level_variant"] = variant;
        var settings = new Match3Settings
        {
            RemoteLevels = [new() { LevelIndex = 12, DownloadPath = "a", VariantInfo = "A" },
                new() { LevelIndex = 12, DownloadPath = "plain" }, new() { LevelIndex = 12, DownloadPath = "b", VariantInfo = "B" }],
        };
        Assert.Equal(path, settings.GetRemoteLevelOverride(12)?.DownloadPath);
        Assert.Null(settings.GetRemoteLevelOverride(13));
    }

    [Theory]
    [InlineData("2024-03-10T12:00", "2024-03-08T18:00", "2024-03-15T18:00", 0)]
    [InlineData("2024-03-10T18:00:00", "2024-03-08T18:00", "2024-03-15T18:00", 0)]
    [InlineData("2024-03-10T18:00:01", "2024-03-08T18:00", "2024-03-15T18:00", -1)]
    [InlineData("2024-03-15T10:00", "2024-03-15T18:00", "2024-03-22T18:00", -1)]       // today, although still ahead
    [InlineData("2024-03-13T10:00", "2024-03-08T18:00", "2024-03-15T18:00", -1)]
    public void A_weekly_event_runs_by_the_servers_clock(string now, string start, string next, int running)
    {
        StartGame();
        Clock.DateSource = () => Utc(now);
        var weekly = new ProgressionEventSettings.eventSchedule
        {
            startTime = "2024-01-05T18:00:00Z",
            endTime = "2024-01-07T18:00:00Z",
            repeatType = ProgressionEventSettings.RepeatType.Weekly,
            disableRemoteKey = "off",
        };
        var one = new ProgressionEventSettings.ProgressionEvent
        {
            EventStartTime = "2024-01-01T00:00:00Z",
            EventEndTime = "2025-01-01T00:00:00Z",
            EventSchedules = [weekly],
        };
        Assert.Equal((Utc(start), Utc(next)), (weekly.GetScheduleCurrentStartTime(), weekly.GetScheduleNextStartTime()));
        Assert.Equal((running, running == 0), (one.CurrentEventScheduleID, one.EventTimeWindowActive));
        Values["off"] = true;
        Assert.Equal(-1, one.CurrentEventScheduleID);
        one.EventSchedules.Clear();
        Assert.True(one.EventTimeWindowActive);

        static DateTime Utc(string time) => DateTime.Parse(time + "Z", CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal);
    }
}
