namespace Larkspur.GameFramework;

public sealed partial class StateMachineConstructor
{
    readonly record struct PendingTransition(string FromStateName, string ToStateName, Func<bool>? Condition, Func<Task>? OnTransitionAsync, string? TransitionName);
}
