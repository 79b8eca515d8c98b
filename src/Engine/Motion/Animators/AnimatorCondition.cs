namespace Engine;

/// <summary>One part of what a transition waits for.</summary>
/// <param name="Parameter">The parameter's place in the controller.</param>
/// <param name="IsTrigger">Whether the parameter is used up by the transition.</param>
readonly record struct AnimatorCondition(int Parameter, bool IsTrigger, AnimatorComparison Comparison, float Value)
{
    public bool Holds(float[] values) => Comparison switch
    {
        AnimatorComparison.Equal => values[Parameter] == Value,
        AnimatorComparison.NotEqual => values[Parameter] != Value,
        AnimatorComparison.Above => values[Parameter] > Value,
        _ => values[Parameter] < Value,
    };
}
