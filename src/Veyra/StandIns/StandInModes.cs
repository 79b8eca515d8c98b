using Engine;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Larkspur.Widgets;
using Veyra.Core;

namespace Veyra.Framework;

/// <summary>
/// A stand-in: the states "HubWorld" and "Splash" so that the game can leave "Loading". The hub's own
/// builder takes the place of this class, of <see cref="StandInStart"/> and of the template screens/stand-ins/splash.
/// </summary>
static class StandInModes
{
    /// <summary>Until there is a player record, every player is new.</summary>
    static bool IsNewUser => true;

    static UIPanelService Panels => Service.Get<UIPanelService>();

    [FSMContructor]
    static void Construct(StateMachineConstructor _fsm) => _fsm
        .AddState(new State("HubWorld"))
        .AddState(new State("StylesFTUE"))
        .AddState(new State("Splash", (_, _) => Panels.ShowOnly(UIPanelIds.Splash), _ => AskToQuit(), _ => Panels.Hide(UIPanelIds.Splash)))
        .AddTransition("Loading", "HubWorld", () => GameFrameworkBootstrapper.FrameworkInitialised && !IsNewUser, name: "Game Loaded")
        .AddTransition("Loading", "Splash", () => GameFrameworkBootstrapper.FrameworkInitialised && IsNewUser, name: "Game Loaded -  New User");

    static void AskToQuit()
    {
        if (Input.WasPressed(Key.Escape) && !Panels.AnyPanelIsActive<UIPanel_Popup>()) VeyraHelpers.AskUserIfWantCloseApp();
    }
}
