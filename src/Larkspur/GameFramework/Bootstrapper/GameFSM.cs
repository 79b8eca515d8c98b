using Engine;

namespace Larkspur.GameFramework;

/// <summary>Holds the root state machine, whose states are the game's modes.</summary>
public static class GameFSM
{
    static StateMachine? fsm;

    public static StateMachine FSM => fsm ?? throw new InvalidOperationException("Game FSM has not been initialised");

    public static void SetGameFSM(StateMachine? machine) => fsm = machine;

    [ProgramLoad]
    static void Init() => fsm = null;
}
