using Larkspur.Tests.UIPanels;
using Larkspur.Widgets;

namespace Larkspur.Tests.Widgets;

public sealed class QuitQuestionTests : PanelTest
{
    [Fact]
    public void The_quit_question_opens_at_once_and_replaces_waiting_popups()
    {
        foreach (string id in (string[])["Gift", "News", "Popup/CheckQuitApp"]) AddPanel<NotedPanel>(id);
        StartPanels();
        Panels.GetPopup("Gift").ShowPopup();
        Panels.GetPopup("News").ShowPopup();
        VeyraHelpers.AskUserIfWantCloseApp();
        Step();
        Assert.Equal(["Gift", "Popup/CheckQuitApp"], Panels.ActivePanels.Select(p => p.ToString()).Order());
    }
}
