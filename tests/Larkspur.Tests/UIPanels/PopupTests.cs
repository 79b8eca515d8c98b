using Engine;
using Larkspur.UIPanels;

namespace Larkspur.Tests.UIPanels;

public sealed class PopupTests : PanelTest
{
    void StartThree()
    {
        foreach (string id in (string[])["A", "B", "C"]) AddPanel<NotedPanel>(id);
        StartPanels();
    }

    UIPanel_Popup Popup(string id) => Panels.GetPopup(id);

    string Open => string.Join(" ", Panels.ActivePanels.Order());

    [Fact]
    public void Popups_are_shown_one_after_another()
    {
        StartThree();
        var answers = new List<Task<string>>
        {
            Popup("A").ShowPopupAsync(),
            Popup("B").ShowPopupAsync(),
            Popup("B").ShowPopupAsync(),
            Popup("C").ShowPopupAsync(),
        };
        Assert.Equal("A", Open);
        Popup("A").UI_ClosePopup_Confirm();
        Assert.False(answers[0].IsCompleted);        // the caller continues only after the call that closes the popup
        Step(1);
        Assert.Equal("B", Open);
        Popup("B").UI_ClosePopup_Custom("Later");
        Step(1);
        Assert.Equal("B", Open);
        Panels.Hide(Popup("B"));
        Step(1);
        Popup("C").UI_ClosePopup_Cancel();
        Step(1);
        Assert.Equal("", Open);
        Assert.Equal(["Confirm", "Later", "Cancel", "Cancel"], answers.Select(a => a.Result));
        Assert.Equal("", Popup("A").WaitPopupAsync().Result);
    }

    [Fact]
    public void An_urgent_popup_opens_over_the_current_one_and_cancels_those_in_the_queue()
    {
        StartThree();
        Task<string> a = Popup("A").ShowPopupAsync(), b = Popup("B").ShowPopupAsync(),
            urgent = Popup("C").ShowPopupAsync(_clearQueue: true);
        Step(1);
        Assert.Equal(("A C", true, false), (Open, b.IsCanceled, a.IsCompleted));
        Assert.Equal("C", Popup("C").Transform.Parent!.Children[^1].Object.Name);
        // The same popup again: the first caller gets an answer, and the open popup now serves the second.
        var again = Popup("C").ShowPopupAsync(_clearQueue: true);
        Step(1);
        Assert.Equal(("Cancel", false), (urgent.Result, again.IsCompleted));
        Popup("C").UI_ClosePopup_Confirm();
        Popup("A").UI_ClosePopup_Confirm();
        Step(1);
        Assert.Equal(("Confirm", "Confirm"), (again.Result, a.Result));
    }

    [Theory]
    [InlineData("A", "C"), InlineData("C", "A")]
    public void The_next_popup_waits_until_the_urgent_one_and_the_one_below_it_are_answered(string first, string second)
    {
        StartThree();
        Popup("A").ShowPopup();
        Popup("C").ShowPopup(_clearQueue: true);
        Popup(first).UI_ClosePopup_Confirm();
        Step(1);
        Popup("B").ShowPopup();
        Step(1);
        Assert.Equal(second, Open);
        Popup(second).UI_ClosePopup_Confirm();
        Step(1);
        Assert.Equal("B", Open);
    }

    [Fact]
    public void A_popup_that_answers_a_press_opens_on_top_and_keeps_the_queue_in_order()
    {
        StartThree();
        List<string> shown = [];
        void Ask(string id, string name, bool isPress = false)
        {
            var popup = Popup(id).OnPopupShown(_ => shown.Add(name));
            if (isPress) popup.ShowPopupOnTop();
            else popup.ShowPopup();
        }
        Ask("A", "greeting");
        Ask("B", "news");
        Ask("B", "answer", isPress: true);
        Assert.Equal("A B", Open);
        foreach (string id in (string[])["A", "B"])
        {
            Assert.Equal(["greeting", "answer"], shown);
            Popup(id).UI_ClosePopup_Confirm();
            Step(1);
        }
        Assert.Equal(("B", "news"), (Open, shown[^1]));

        Popup("B").UI_ClosePopup_Confirm();
        Step(1);
        Ask("C", "answer", isPress: true);
        Ask("A", "greeting");
        Assert.Equal("C", Open);
    }

    [Fact]
    public void A_faulty_popup_or_a_cancelled_request_does_not_stop_the_popup_queue()
    {
        StartThree();
        using var cancel = new CancellationTokenSource();
        Popup("A").SetTitle(5);         // it has no title
        Task<string> faulty = Popup("A").ShowPopupAsync(), given = Popup("B").ShowPopupAsync(_cancellationToken: cancel.Token),
            last = Popup("C").ShowPopupAsync();
        Assert.Contains("Field 'popupTitle' has not been assigned on popup 'A'",
            Assert.Single(Log, line => line.Kind == LogKind.Exception).Message);
        Popup("A").UI_ClosePopup_Confirm();
        Step(1);
        Assert.Equal(("B", "Confirm"), (Open, faulty.Result));
        cancel.Cancel();
        Step(1);
        Assert.Equal(("B C", true), (Open, given.IsCanceled));
        Popup("C").UI_ClosePopup_Confirm();
        Step(1);
        Assert.Equal("Confirm", last.Result);
    }

    [Fact]
    public void A_popup_that_cannot_open_or_closes_itself_does_not_hold_up_the_others()
    {
        StartThree();
        Popup("A").Locked = true;
        Popup("B").OnPopupShown(popup => ((UIPanel_Popup)popup).UI_ClosePopup_Confirm());
        Task<string> locked = Popup("A").ShowPopupAsync(), hasty = Popup("B").ShowPopupAsync(), last = Popup("C").ShowPopupAsync();
        Step(1);
        Assert.Equal(("Cancel", "Confirm", true, false), (locked.Result, hasty.Result, Panels.PanelIsActive("C"), last.IsCompleted));
        Popup("A").Locked = false;
        Popup("C").UI_ClosePopup_Cancel();
        var again = Popup("A").ShowPopupAsync();
        Step(1);
        Popup("A").UI_ClosePopup_Confirm();
        Step(1);
        Assert.Equal("Confirm", again.Result);
    }

    [Fact]
    public void A_popup_can_be_removed_from_the_queue()
    {
        StartThree();
        foreach (string id in (string[])["A", "B", "C", "B"]) Popup(id).ShowPopup();
        Panels.RemovePanelFromPopupQueue("B");
        Popup("A").UI_ClosePopup_Confirm();
        Step(1);
        Assert.Equal("C", Open);
    }
}
