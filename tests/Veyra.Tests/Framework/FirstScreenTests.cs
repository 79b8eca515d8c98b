using Larkspur.GameFramework;
using Veyra.Core;

namespace Veyra.Tests;

public sealed class FirstScreenTests : PlayedGameTest
{
    [Fact]
    public void A_new_player_sees_the_title_whose_one_button_begins_the_story()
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
