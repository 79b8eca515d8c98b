using Larkspur.GameFramework;
using Larkspur.Versioning;

namespace Veyra.Framework;

/// <summary>The state in which the game starts, until its services have started. The hub defines the transitions out of it.</summary>
static class FSM_Framework
{
    [FSMContructor]
    static void ConstructFrameworkFSM(StateMachineConstructor fsm) =>
        fsm.AddState(new State("Loading", State_Loading_OnEnter)).SetStartState("Loading");

    static void State_Loading_OnEnter(StateMachine fsm, object? payload)
    {
        EngineLog.Info($"Veyra {CurrentBundleVersion.Version} - build date: {CurrentBundleVersion.BuildDate}");
        LetBackdropThrough().Forget();
    }

    static async Task LetBackdropThrough()
    {
        await Wait.Frames(10);
        if (Camera.Main is { } camera) camera.Clear = CameraClear.Depth;
    }
}
