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

/// <summary>For state that belongs to no mode, by type. Nothing uses it, so it has no public members.</summary>
public static class GlobalGameState
{
    static Dictionary<Type, object> stateData => field ??= [];
}

/// <summary>
/// Marks a static function that takes a <see cref="StateMachineConstructor"/> and adds its mode to the game's root state machine.
/// Functions are called in ascending order, those of the same order by class name.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class FSMContructorAttribute(int callOrder = 0) : Attribute
{
    public int CallOrder { get; } = callOrder;
}
