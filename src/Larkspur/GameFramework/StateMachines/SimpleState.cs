namespace Larkspur.GameFramework;

/// <summary>One phase of a <see cref="SimpleStateMachine"/>; each callback receives the machine.</summary>
public sealed class SimpleState(
    Action<SimpleStateMachine>? enter = null,
    Action<SimpleStateMachine>? update = null,
    Action<SimpleStateMachine>? exit = null)
{
    public Action<SimpleStateMachine>? Enter { get; } = enter;
    public Action<SimpleStateMachine>? Update { get; } = update;
    public Action<SimpleStateMachine>? Exit { get; } = exit;
}
