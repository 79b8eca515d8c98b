namespace Larkspur.Widgets;

/// <summary>Divides the time of frames into steps of one length, for movements that were tuned by the step.</summary>
struct FixedSteps
{
    public const float Length = 0.02f;

    float rest;

    /// <summary>How many steps are due after a frame.</summary>
    public int Take(float seconds)
    {
        rest += seconds;
        int steps = (int)(rest / Length + 1e-4f);
        rest -= steps * Length;
        return steps;
    }
}
