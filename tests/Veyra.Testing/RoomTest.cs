using Larkspur.GameFramework;
using Veyra.EnvironmentCustomisation;
using Veyra.UI;

namespace Veyra.Tests;

/// <summary>Simulates a player who has moved into the attic.</summary>
public abstract class RoomTest : PlayedGameTest
{
    protected static EnvironmentService Environments => Service.Get<EnvironmentService>();

    protected static Customised_EnvironmentScene Room => (Customised_EnvironmentScene)Environments.CurrentEnvironmentScene!;

    protected static Player Tenant(int reputation, int furnished = 0) =>
        new() { Chapter = 1, Level = 8, Reputation = reputation, Furnished = furnished };

    protected static string? Shown(Home01EnvironmentItemTypes place) => Room.Room.GetShownItem((int)place)?.itemId;

    /// <summary>Waits until all movement has ended.</summary>
    protected static void Rest() => Step(25, 0.1f);

    /// <summary>Clicks this text on the front popup, or else on the screen, and waits for the result.</summary>
    protected static void Choose(string words)
    {
        ClickOn(Texts(words).Single(label => label.GetComponentInParent<ModalPanel>() == ModalPanel.Top));
        Rest();
    }

    protected static void ClickOn(Component target)
    {
        var rect = target.Object.Rect!;
        Mouse.Click(Mouse.Over(new(rect.Rect.Transform(rect.LocalToWorld).Center, 0)));
    }
}
