using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Server;
using Veyra.UI;

namespace Veyra.Tests.Shell;

public sealed class PopupQueueTests : PlayedGameTest
{
    static readonly string Offer = UIPopupIds.PopupLTOBundles.ToString();

    /// <summary>Closes the popup that the queue shows now, and returns its name; null if there is none.</summary>
    static string? Next()
    {
        var check = Service.Get<PopupQueueService>().CheckForQueuedPopup();
        Settle();
        var popup = ModalPanel.Top?.GetComponent<UIPanel>();
        popup?.UI_ClosePopup_Cancel();
        Await(check);
        Settle();
        return popup?.PanelId.ToString();
    }

    [Fact]
    public void A_new_offer_pops_up_at_once_and_again_only_after_a_cooldown_that_survives_restarts()
    {
        ComeHome(new Player { Chapter = 2, Level = 20, IsDeveloper = true });
        Assert.Null(Next());
        User.CoreData.Match3Level = 21;
        Assert.Equal(Offer, Next());
        Assert.Null(Next());

        Await(User.SaveCoreDataAsync("A level won"));
        RestartGame();
        DismissGreetings();
        Assert.Null(Next());
        Now += TimeSpan.FromHours(25);
        Assert.Equal(Offer, Next());
    }

    [Fact]
    public void Offers_and_bundles_take_turns_within_a_day()
    {
        ComeHome(new Player { Chapter = 2, Level = 60 });
        Service.Get<IRemoteConfigService>().ConfigValues["popup_queue_cooldown_time_mins"] = 20;
        Service.Get<PopupQueueService>().InitFinal();
        foreach (string due in (string[])[Offer, "Popup/StarterPack", "Popup/GraduatePack", "Popup/NoraVaneCourtPack", Offer])
        {
            Now += TimeSpan.FromMinutes(20);
            Assert.Equal(due, Next());
            Assert.Null(Next());
        }
    }

    [Theory]
    [InlineData("[0, 0, 99]")]
    [InlineData("no list")]
    public void An_invalid_saved_popup_order_is_reset(string stored)
    {
        ComeHome(new Player { Chapter = 2, Level = 21 });
        Service.Get<IRemoteConfigService>().ConfigValues["popup_queue_cooldown_time_mins"] = 0;
        Service.Get<PopupQueueService>().InitFinal();
        LocalSaveData.SetString("PopupQueueLastOrder", stored);
        Assert.Equal(Offer, Next());
    }

    [Fact]
    public void A_destroyed_popup_in_the_queue_is_named_in_an_error_instead_of_waited_for()
    {
        ComeHome(new Player { Chapter = 2, Level = 20, IsDeveloper = true });
        User.CoreData.Match3Level = 21;
        EngineObject.Destroy(Panels.GetPanel(UIPopupIds.PopupLTOBundles).Object);
        Step(1);
        Assert.Contains(Offer, Assert.Throws<InvalidOperationException>(() => Next()).Message);
    }
}
