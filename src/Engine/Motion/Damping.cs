namespace Engine;

/// <summary>Makes a value follow a moving goal smoothly.</summary>
public static class Damping
{
    /// <summary>Moves like a critically damped spring: as fast as possible without overshooting.</summary>
    /// <param name="velocity">Kept by the caller between calls; it starts at 0.</param>
    /// <param name="smoothTime">Roughly how many seconds it lags behind a moving goal.</param>
    public static float Approach(float value, float goal, ref float velocity, float smoothTime, float passed)
    {
        // The exact solution of x" = -2wx' - w²x, so it doesn't depend on the frame rate.
        float frequency = 2 / MathF.Max(smoothTime, 1e-4f);
        float decay = MathF.Exp(-frequency * passed), distance = value - goal;
        float drift = (velocity + frequency * distance) * passed;
        velocity = (velocity - frequency * drift) * decay;
        return goal + (distance + drift) * decay;
    }
}
