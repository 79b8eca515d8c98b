using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Tests.Match3;
using Veyra.UI;

namespace Veyra.Tests.Home;

/// <summary>Uses the home screen with the mouse.</summary>
public abstract class HomeTest : LevelFlowTest
{
    /// <summary>A player who has every button, but no running event yet.</summary>
    protected static readonly Player Settled = new() { Level = 15, Chapter = 2 };

    /// <summary>Clicks, and waits for the panel that opens.</summary>
    protected static void Open(string button, PanelID panel)
    {
        ClickObject(button);
        Reach(panel);
        StepUntil(() => !PNL_Hub.IsChangingState, seconds: LongFrame);
        Pass(0.3f);
    }

    protected static void Escape()
    {
        Press(Key.Escape);
        Pass(0.3f);
        Rest();
    }

    protected static void Type(string field, string text)
    {
        ClickObject(field);
        InputFeed.Write(text);
        Step(2);
    }

    protected static void WaitFor(Func<bool> condition)
    {
        StepUntil(condition, seconds: LongFrame);
        Rest();
    }

    protected static void WaitFor(string words) => WaitFor(() => Texts(words).Any());

    protected static void AssertAtHome()
    {
        WaitFor(() => FSM_HubWorld.InMainMenu);
        Assert.False(Panels.PanelIsActive(UIPopupIds.PopupCheckQuitApp), "One Escape was taken twice.");
        DismissGreetings();
        Assert.True(Panels.PanelIsActive(UIPanelIds.HubWorldMenu) && Panels.PanelIsActive(UIPanelIds.Currency));
    }
}
