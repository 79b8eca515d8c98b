using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Server;
using Veyra.UI;

namespace Veyra.Tests.Selling;

/// <summary>A player who buys things.</summary>
public abstract class StoreTest : PlayedGameTest
{
    protected static int Credits => User.Currency.CoinTokens;

    protected static bool IsOpen(PanelID panel) => Panels.PanelIsActive(panel);

    protected static void Open(PanelID panel)
    {
        Panels.Show(panel);
        Rest();
    }

    /// <summary>Closes the game and starts it again.</summary>
    protected static void ComeBack()
    {
        RestartGame();
        DismissGreetings();
    }

    /// <summary>Waits until everything in progress has settled.</summary>
    protected static void Rest(float seconds = 1) => Step((int)(seconds * 10), .1f);

    /// <summary>Presses the button with this text on the front panel, and waits for the result.</summary>
    protected static void Choose(string words)
    {
        PressInFront(words);
        Rest();
    }

    /// <summary>The first one, if several buttons have this text.</summary>
    protected static void PressInFront(string words)
    {
        var labels = ModalPanel.Top!.GetComponentsInChildren<Label>();
        var label = labels.First(label => label.Text == words && label.GetComponentInParent<Button>() != null);
        Mouse.Click(label);
    }

    /// <summary>Closes the popup that shows what was bought.</summary>
    protected static void TakeResults()
    {
        Rest(2);
        Assert.True(IsOpen(UIPopupIds.PopupPurchaseSuccessful));
        Press(Key.Escape);
        Rest();
    }

    /// <summary>Wins the next level, story or endless, without playing it.</summary>
    /// <param name="gems">Of the colour that the running event counts.</param>
    protected static void Win(int gems = 0)
    {
        var core = User.CoreData;
        int hash = ServerService.GetStableServerHash(User.UserData.UserMasterId);
        bool isEndless = core.Match3Level > VeyraServerSettings.Settings.MaxMatch3Level;
        Await(User.RunGenericUpdateServerScript(isEndless ? "Entity-CompleteEndlessLevel" : "Entity-CompleteMatch3Level", new()
        {
            ["Level"] = core.Match3Level ^ hash,
            ["EndlessLevel"] = core.EndlessMatch3Level ^ hash,
            ["CascadeEventGivenPoints"] = gems,
            ["LivesData"] = core.Lives,
            ["CoinsEarned"] = 0,
            ["AttemptsRemaining"] = 0,
            ["Streak"] = 0,
            ["AddLife"] = false,
        }));
    }

    protected static void AssertNoErrors() => Assert.True(Troubles.Length == 0, Troubles);
}
