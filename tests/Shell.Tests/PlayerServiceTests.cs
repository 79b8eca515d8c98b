using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Server;
using Veyra.Services;

namespace Veyra.Tests.Shell;

public sealed class PlayerServiceTests : PlayedGameTest
{
    static RemoteConfigService Config => Service.Get<RemoteConfigService>();

    [Fact]
    public void Developer_test_groups_override_the_servers_remote_values_up_to_the_first_unknown_one()
    {
        StartGame(new Player());
        Assert.Equal(1440, Config.ConfigValues["popup_queue_cooldown_time_mins"].LongValue);
        Assert.True(Config.RemoteConfigValueEquals("chapter_stargate_enabled", true, false));

        static ABGroupSettings.ABGroup.GroupParameter Parameter((string Key, string Value) it) => new() { Key = it.Key, Value = it.Value };
        static ABGroupSettings.ABGroup Group(string name, params (string Key, string Value)[] values) =>
            new() { Name = name, Parameters = [.. values.Select(Parameter)] };
        VeyraServerSettings.Settings.aBGroupSettings.ABGroups =
            [Group("Cheap", ("split_test_name", "prices"), ("empty", ""), ("price", "1")), Group("Dear", ("price", "9"))];
        User.DevData.ABGroup = " cheap ,unknown,Dear";
        Config.ApplyDevABGroupOverride();
        Assert.Equal(("1", "prices", "Cheap"),
            ($"{Config.ConfigValues["price"]}", $"{Config.ConfigValues["split_test_name_1"]}", Config.CurrentOverrideGroupName));
        Assert.DoesNotContain("empty", Config.ConfigValues.Keys);
    }

    [Fact]
    public void The_game_starts_without_remote_values()
    {
        Store(new Player());
        Network.Fail("GetRemoteConfig");
        StartGame();
        Assert.Empty(Config.ConfigValues);
        Assert.Contains(Log, line => line.Kind == LogKind.Error && line.Message.Contains(nameof(RemoteConfigService)));
    }

    [Fact]
    public void Play_time_keeps_counting_after_a_month_and_time_away_is_measured_across_restarts()
    {
        const float Month = 30 * 24 * 3600;
        StartGame(new Player());
        User.CoreData.PlayTime = Month;
        Step(120, 1 / 60f);
        Assert.Equal(Month + 2, User.CoreData.PlayTime, 0.3f);

        CloseGame();
        Now += TimeSpan.FromHours(3.5);
        StartGame();
        Assert.Equal(3.5, Service.Get<PlayerSessionService>().TimeSinceLastLogin.TotalHours, 0.01);
    }

    [Theory]
    [InlineData(2, "narrative_waiting"), InlineData(3, "lives_recharged narrative_waiting")]
    public void Losing_window_focus_reschedules_the_reminders(int missingLives, string expected)
    {
        StartGame(new Player { MissingLives = missingLives });
        foreach (bool hasFocus in (bool[])[false, true, false]) GameLoop.SetFocus(hasFocus);
        Assert.Equal(expected.Split(' '), Service.Get<PushNotificationService>().Centre.Scheduled.Select(reminder => reminder.Id));
    }

    [Theory]
    [InlineData(10, 0), InlineData(13, 0), InlineData(14, 1), InlineData(20, 1)]
    public void Story_reminders_come_on_the_first_evening_at_least_six_hours_away(int hour, int daysLater) =>
        Assert.Equal(FirstDay.Date.AddDays(daysLater).AddHours(19), PushNotificationService.NextStoryTime(FirstDay.Date.AddHours(hour)));

    [Fact]
    public void The_daily_reward_is_due_after_24_hours_and_claiming_it_keeps_completed_lessons()
    {
        StartGame(new Player { Chapter = 1, Level = 8, Coins = 0, LessonsLeft = [FTUESectionId.Login] });
        var rewards = Service.Get<DailyRewardsService>();
        Now += TimeSpan.FromHours(23.9);
        Assert.False(rewards.HasClaimableDailyReward());
        Now += TimeSpan.FromHours(0.1);
        Assert.True(rewards.HasClaimableDailyReward());

        User.SecondaryData.completedFTUE.Add(FTUESectionId.Login);
        Assert.Equal(Await(rewards.ClaimDailyReward(false))!.Amount, User.Currency.Coins);
        Assert.Contains(FTUESectionId.Login, User.SecondaryData.completedFTUE);
        Assert.False(rewards.HasClaimableDailyReward());
        rewards.GetNextDailyReward(out int next);
        Assert.Equal(1, next);
    }

    [Fact]
    public void A_promo_code_can_be_redeemed_only_once()
    {
        StartGame(new Player { Coins = 0 });
        (PromoCodeResult, string?) Redeem(string code) =>
            Await(Service.Get<PromoCodeService>().RedeemPromoCode(code)) is var (result, item) ? (result, item?.ItemId) : default;
        Assert.Equal((PromoCodeResult.InvalidCode, null), Redeem("TICKET8"));
        Assert.Equal((PromoCodeResult.Successful, "vx_gift_coins_200"), Redeem("ticket7"));
        Assert.Equal((PromoCodeResult.AlreadyRedeemed, null), Redeem("TICKET7"));
        Assert.Equal(200, User.Currency.Coins);
    }

    [Fact]
    public void A_support_request_contains_recent_logs_but_no_login_secrets()
    {
        StartGame(new Player());
        var desk = Service.Get<SupportDeskService>();
        EngineLog.Error("The first fault.");
        for (int i = 0; i < 200; i++) EngineLog.Warning(new string('x', 1000));
        EngineLog.Info($"Logging in as Standalone-{Device.Id} with token: abc123");
        Assert.Equal("## LOGS ##\n\n".Length + SupportDeskService.FieldMaxLength, desk.GetRecentLogs().Length);
        Assert.DoesNotContain("xxx", desk.GetErrorLogs());

        desk.OpenSupportDesk(SupportDeskService.IssueType.vx_bug);
        Settle();
        Snap("support");
        string path = Directory.GetFiles(AppFolders.Data, "support-request-*").Single(), request = File.ReadAllText(path);
        Assert.Single(Texts(path));
        Assert.All(["vx_bug", User.UserData.UserMasterId, "The first fault.", "Logging in as"], part => Assert.Contains(part, request));
        Assert.All([Device.Id, "abc123"], secret => Assert.DoesNotContain(secret, request));
        Press(Key.Escape);
        Settle();
        Assert.False(desk.SupportDeskOpen || Panels.PanelIsActive(UIPopupIds.PopupCheckQuitApp));
    }
}
