using System.Reflection;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.UI;
using Veyra.Utilities;

namespace Veyra.Tests.UI;

/// <summary>Simulates a person who starts the game and meets its system screens.</summary>
public sealed class SystemPanelTests : PlayedGameTest
{
    [Fact]
    public void Escape_asks_whether_to_quit()
    {
        StartGame();
        Press(Key.Escape);
        Assert.True(Panels.PanelIsActive(UIPopupIds.PopupCheckQuitApp));
        Press(Key.Escape);          // it is still opening
        Settle();
        Assert.True(Panels.PanelIsActive(UIPopupIds.PopupCheckQuitApp));
        Press(Key.Escape);
        Settle();
        Assert.False(Panels.PanelIsActive(UIPopupIds.PopupCheckQuitApp));
        Press(Key.Escape);
        Settle();
        Click("Stay");
        Settle();
        Assert.False(Panels.PanelIsActive(UIPopupIds.PopupCheckQuitApp) || GameLoop.IsQuitting);
        Press(Key.Escape);
        Settle();
        Click("Quit");
        Assert.True(GameLoop.IsQuitting);
        Assert.DoesNotContain(Log, line => line.Kind != LogKind.Info);
    }

    [Fact]
    public void A_popup_shows_its_text_in_the_current_language_and_returns_the_answer()
    {
        StartGame();
        var retry = Panels.GetPopup<PNL_ErrorRetry>(UIPopupIds.PopupErrorRetry);
        retry.ToggleCancelAvailable(false);
        var answer = retry.SetBodyText("QuitBody").ShowPopupAsync();
        Settle();
        Assert.Empty(Texts("Not now"));
        Assert.Single(Texts("The cat will keep your chair warm."));
        LocManager.SetLanguage(LocLanguages.German).Forget();
        Step(2);
        Assert.Single(Texts("Die Katze hält dir den Stuhl warm."));
        Click("Noch mal");
        Assert.Equal("Confirm", answer.Result);
        Settle();
        retry.ToggleCancelAvailable(true);
        answer = retry.ShowPopupAsync();
        Settle();
        Assert.Single(Texts("Nichts geht verloren. Prüf deine Verbindung und versuch es noch mal."));
        Click("Später");
        Assert.Equal("Cancel", answer.Result);
    }

    /// <summary>The popup's clips take 0.5 s to open and 0.2 s to close; it counts as there, or gone, 0.05 s earlier.</summary>
    [Fact]
    public void A_popup_knows_whether_it_is_open_even_when_shown_or_hidden_halfway()
    {
        StartGame();
        var popup = Panels.Show(UIPopupIds.PopupError);
        Step(1, 0.44f);
        Assert.Equal("TurningOn", popup.CurrentState);
        Step(2, 0.02f);
        Assert.Equal("On", popup.CurrentState);
        Panels.Show(UIPopupIds.PopupError);         // no clip starts for an open popup
        Step(1, 0.02f);
        Assert.Equal("On", popup.CurrentState);
        Panels.Hide(UIPopupIds.PopupError);
        Step(1, 0.1f);
        Panels.Show(UIPopupIds.PopupError);         // it comes back halfway
        Step(1, 0.3f);
        Assert.Equal(("TurningOn", true), (popup.CurrentState, popup.Object.ActiveSelf));
        Panels.Hide(UIPopupIds.PopupError);
        Step(1, 0.14f);
        Assert.True(popup.Object.ActiveSelf);
        Step(2, 0.02f);
        Assert.Equal("Off", popup.CurrentState);
    }

    [Fact]
    public void Every_panel_id_used_in_the_game_has_a_panel()
    {
        StartGame();
        Assert.All(GameContent.FindInSources(@"opens=""(Popup/[^""]+)"), id => Assert.True(Panels.IsKnown(id)));
        var named = GameContent.FindInSources(@"(UIP(?:anel|opup)Ids\.\w+)");
        foreach (var field in (FieldInfo[])[.. typeof(UIPanelIds).GetFields(), .. typeof(UIPopupIds).GetFields()])
            if (named.Contains($"{field.DeclaringType!.Name}.{field.Name}"))
                Assert.True(Panels.IsKnown((PanelID)field.GetValue(null)!), $"There is no panel for {field.Name}.");
        Assert.DoesNotContain(Log, line => line.Kind != LogKind.Info);
    }

    [Fact]
    public void Waiting_for_a_panel_ends_when_it_appears_or_disappears_or_on_cancellation()
    {
        StartGame();
        using var cancel = new CancellationTokenSource();
        Task comes = Panels.WaitPanelActive(UIPanelIds.Loading), cancelled = Panels.WaitPanelActive(UIPanelIds.Mailbox, cancel.Token);
        Assert.True(Panels.WaitPanelDisabled(UIPanelIds.Loading).IsCompletedSuccessfully);
        Step(1);
        Assert.False(comes.IsCompleted);
        Panels.Show(UIPanelIds.Loading);
        cancel.Cancel();
        Step(1);
        Assert.Equal((true, true), (comes.IsCompletedSuccessfully, cancelled.IsCompletedSuccessfully));
    }
}
