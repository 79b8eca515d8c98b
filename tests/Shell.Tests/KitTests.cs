using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.UI;

namespace Veyra.Tests.Shell;

public sealed class KitTests : PlayedGameTest
{
    static UIPanel? InFront => ModalPanel.Top?.GetComponent<UIPanel>();

    static string[] HeartTexts => [.. PNL_Currency.Instance.LivesContainer.GetComponentsInChildren<Label>().Select(label => label.Text)];

    [Fact]
    public void Each_press_of_Escape_closes_only_the_front_panel()
    {
        ComeHome(new Player { MissingLives = 1 });
        var settings = Panels.Show(UIPanelIds.Settings);
        Settle();
        var hearts = Panels.GetPanel(UIPopupIds.PopupNotEnoughLives);
        hearts.ShowPopup();
        Press(Key.Escape);      // too early: it is still opening
        Settle();

        foreach (var expected in (UIPanel?[])[hearts, settings, null, Panels.GetPanel(UIPopupIds.PopupCheckQuitApp), null])
        {
            Assert.Same(expected, InFront);
            Press(Key.Escape);
            Step(12, 0.1f);
        }
    }

    [Fact]
    public void Currency_displays_follow_the_balance_unless_automatic_refresh_is_off()
    {
        ComeHome(new Player { Coins = 200 });
        var coins = PNL_Currency.Instance.CoinsLabel;
        Give("CN", 50);
        Assert.Equal("250", coins.Text);

        PNL_Currency.ToggleAutoRefreshEnabled(false);
        Give("CN", 50);
        Assert.Equal("250", coins.Text);
        PNL_Currency.ToggleAutoRefreshEnabled(true);
        PNL_Currency.Refresh();
        Assert.Equal("300", coins.Text);
    }

    [Fact]
    public void Money_in_flight_is_shown_only_on_landing_and_counted_once_however_late_it_is_paid()
    {
        ComeHome(new Player { Coins = 200 });
        var coins = PNL_Currency.Instance.CoinsLabel;
        var fee = new MoneyOnItsWay();
        Give("CN", 50);
        fee.WaitForHome();
        Assert.Equal("200", coins.Text);

        using (var win = new MoneyOnItsWay())
        {
            win.Land("CN", 30);
            Assert.Equal("230", coins.Text);
            using (new MoneyOnItsWay()) Give("CN", 30);     // for a panel above, which is closed early
            Assert.Equal("230", coins.Text);
            Give("CN", 10);
            Assert.Equal("230", coins.Text);
        }
        Assert.Equal("240", coins.Text);
        MoneyOnItsWay.TakeOver().Dispose();
        Assert.Equal("290", coins.Text);
    }

    [Fact]
    public void Closing_panels_in_any_order_restores_the_currency_display_the_screen_last_asked_for()
    {
        ComeHome(new Player { Level = 30, Chapter = 3 });
        Panels.Show(UIPanelIds.Store);
        Panels.Show(UIPanelIds.PiggyBank);
        var starsOnly = new PNL_Currency.CurrencySettings { Stars = true };
        PNL_Currency.ToggleVisibleCurrencies(starsOnly);

        Panels.Hide(UIPanelIds.Store);
        Assert.Equal((new() { CoinTokens = true }, false), (PNL_Currency.Settings, PNL_Currency.Instance.ShowsSettingsButton));
        Panels.Hide(UIPanelIds.PiggyBank);
        Assert.Equal((starsOnly, true), (PNL_Currency.Settings, PNL_Currency.Instance.ShowsSettingsButton));
    }

    [Fact]
    public void The_heart_display_counts_down_to_the_next_heart_and_then_shows_full()
    {
        ComeHome(new Player { MissingLives = 1 });
        Now = FirstDay.AddMinutes(12.34);
        Step(1, 0.01f);
        Assert.Equal(["12:39", "4"], HeartTexts.Where(text => text != "").Order());

        Now = FirstDay.AddMinutes(25.1);
        Step(2, 0.1f);
        Assert.Equal(["5", "Full"], HeartTexts.Where(text => text != "").Order());

        Give("infinite_lives_30_min", 650);
        Step(2, 0.1f);
        Assert.Contains("14d", HeartTexts);
    }

    [Fact]
    public void A_countdown_reports_its_end_once_and_never_goes_below_zero()
    {
        StartGame(new Player());
        var pill = Await(ContentCatalogue.InstantiateAsync("screens/parts/chip-timer"));
        var (timer, label, ends) = (pill.GetComponentInChildren<UI_TimerDisplay>()!, pill.GetComponentInChildren<Label>()!, 0);
        timer.SetCompleteCallback(() => ends++);
        timer.SetEndTime(Now.AddHours(53.5));
        Assert.Equal(("2d 5hr", 0), (label.Text, ends));

        Now += TimeSpan.FromDays(3);
        Step(30, 0.1f);
        Assert.Equal(("00:00:00", 1), (label.Text, ends));
    }

    [Fact]
    public void A_UI_lock_expires_by_itself_and_an_earlier_one_does_not_end_a_newer_one()
    {
        UIStateTracker.SetLockedUIState("Leaving", true);
        Step(15, 0.1f);
        UIStateTracker.SetLockedUIState("Leaving", false);
        UIStateTracker.SetLockedUIState("Leaving", true);
        Step(15, 0.1f);
        Assert.True(UIStateTracker.IsLockedUIState("Leaving"));
        Step(7, 0.1f);
        Assert.False(UIStateTracker.IsLockedUIState("Leaving"));
    }

    [Fact]
    public void A_second_press_is_ignored_while_the_first_is_running_and_a_failure_frees_the_button()
    {
        var (guard, work, starts) = (new PressGuard(), new TaskCompletionSource(), 0);
        Task Begin()
        {
            starts++;
            return work.Task;
        }
        var first = guard.RunAsync(Begin);
        Await(guard.RunAsync(Begin));
        work.SetException(new IOException());
        Assert.Throws<IOException>(() => Await(first));
        Assert.Equal((1, false), (starts, guard.IsBusy));
    }
}
