namespace Engine;

/// <summary>Lets a value follow another one softly, however that moves.</summary>
public static class Damping
{
    /// <summary>Moves as a critically damped spring does: as fast as it can without going past the goal.</summary>
    /// <param name="velocity">Kept by the caller from call to call; it begins at 0.</param>
    /// <param name="smoothTime">About the seconds that it lags behind a moving goal.</param>
    public static float Approach(float value, float goal, ref float velocity, float smoothTime, float passed)
    {
        // The exact solution of x" = -2wx' - w²x, so it doesn't depend on the length of frames.
        float frequency = 2 / MathF.Max(smoothTime, 1e-4f);
        float decay = MathF.Exp(-frequency * passed), distance = value - goal;
        float drift = (velocity + frequency * distance) * passed;
        velocity = (velocity - frequency * drift) * decay;
        return goal + (distance + drift) * decay;
    }
}
