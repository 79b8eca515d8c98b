namespace Larkspur.GameFramework;

/// <summary>
/// Marks a static function that takes a <see cref="StateMachineConstructor"/> and adds its mode to the game's root state
/// machine. Those with a lower order come first, then those of classes whose name comes first.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class FSMContructorAttribute(int callOrder = 0) : Attribute
{
    public int CallOrder { get; } = callOrder;
}
