using Engine;
using Larkspur.GameFramework;

namespace Veyra.Framework;

/// <summary>
/// A stand-in: the states "HubWorld" and "Splash" with nothing but a picture, so that the game can leave "Loading". The hub's own
/// builder takes the place of this class and of the template framework/stand-in-splash.
/// </summary>
static class StandInModes
{
    /// <summary>Until there is a player record, every player is new.</summary>
    static bool IsNewUser => true;

    [FSMContructor]
    static void Construct(StateMachineConstructor _fsm) => _fsm
        .AddState(new State("HubWorld"))
        .AddState(new State("Splash", (_, _) => ContentCatalogue.InstantiateAsync("framework/stand-in-splash").Forget()))
        .AddTransition("Loading", "HubWorld", () => GameFrameworkBootstrapper.FrameworkInitialised && !IsNewUser, name: "Game Loaded")
        .AddTransition("Loading", "Splash", () => GameFrameworkBootstrapper.FrameworkInitialised && IsNewUser, name: "Game Loaded -  New User");
}
