using Larkspur.GameFramework;
using Veyra.Core;

namespace Veyra.Tests;

public sealed class FirstScreenTests : PlayedGameTest
{
    [Fact]
    public void The_Play_button_on_the_title_screen_starts_the_story_for_a_new_player()
    {
        StartGame();
        Snap("title");
        Assert.Empty(Texts("Sign in"));     // the settings offer no accounts
        Click($"Player Id: {User.UserData.UserMasterId}");
        Assert.Equal(User.UserData.UserMasterId, Desktop.Clipboard);

        Press(Key.Escape);
        Settle();
        Assert.True(Panels.PanelIsActive(UIPopupIds.PopupCheckQuitApp));
        Press(Key.Escape);
        Settle();
        Assert.False(Panels.PanelIsActive(UIPopupIds.PopupCheckQuitApp));

        Click("Play");
        StepUntil(() => GameFSM.FSM.IsInState("Narrative"), seconds: 0.1f);
        Assert.False(Panels.PanelIsActive(UIPanelIds.Splash));
    }
}
