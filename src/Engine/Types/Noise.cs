namespace Engine;

/// <summary>Smooth random values, which change gently from point to point and are the same in every run.</summary>
public static class Noise
{
    /// <summary>Perlin noise from 0 to 1; always 0.5 at whole numbers.</summary>
    public static float Perlin(float x, float y)
    {
        float left = MathF.Floor(x), below = MathF.Floor(y);
        int column = (int)left, row = (int)below;
        x -= left;
        y -= below;
        float across = Fade(x), up = Fade(y);
        float lower = Lerp(Slope(column, row, x, y), Slope(column + 1, row, x - 1, y), across);
        float upper = Lerp(Slope(column, row + 1, x, y - 1), Slope(column + 1, row + 1, x - 1, y - 1), across);
        return Math.Clamp(0.5f + Lerp(lower, upper, up) * 0.7f, 0, 1);
    }

    static float Fade(float t) => t * t * t * (t * (t * 6 - 15) + 10);

    static float Lerp(float a, float b, float t) => a + (b - a) * t;

    /// <summary>The height at a distance from a corner, whose gradient has one of eight directions.</summary>
    static float Slope(int column, int row, float x, float y)
    {
        uint hash = (uint)column * 0x9E3779B1 ^ (uint)row * 0x85EBCA77;
        hash = (hash ^ hash >> 15) * 0xC2B2AE3D;
        const float diagonal = 0.70710678f;
        return (hash >> 29) switch
        {
            0 => x,
            1 => -x,
            2 => y,
            3 => -y,
            4 => (x + y) * diagonal,
            5 => (x - y) * diagonal,
            6 => (y - x) * diagonal,
            _ => -(x + y) * diagonal,
        };
    }
}
