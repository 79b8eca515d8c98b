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

/// <summary>A place, by type, for state that belongs to no mode. None keeps any here, so it offers no way in.</summary>
public static class GlobalGameState
{
    static Dictionary<Type, object> stateData => field ??= [];
}

/// <summary>
/// Marks a static function that takes a <see cref="StateMachineConstructor"/> and adds its mode to the game's root state
/// machine. Those with a lower order come first, then those of classes whose name comes first.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class FSMContructorAttribute(int callOrder = 0) : Attribute
{
    public int CallOrder { get; } = callOrder;
}
