using SkiaSharp;

namespace Engine;

/// <summary>Circular sectors that dials are clipped to. They are cached, as most dials stand still.</summary>
static class Sectors
{
    const int Most = 64;

    static readonly Dictionary<(Rectangle, float, float), SKPath> kept = [];

    /// <summary>A sector around a rectangle's centre that reaches beyond its corners, with y pointing down.</summary>
    /// <param name="start">In degrees clockwise from the top.</param>
    public static SKPath Get(Rectangle at, float start, float degrees)
    {
        if (kept.TryGetValue((at, start, degrees), out var known)) return known;
        if (kept.Count == Most)
        {
            foreach (var old in kept.Values) old.Dispose();
            kept.Clear();
        }
        float reach = at.Size.Length();
        using var sector = new SKPathBuilder();
        sector.MoveTo(at.Center.X, -at.Center.Y);
        sector.ArcTo(SKRect.Create(at.Center.X - reach, -at.Center.Y - reach, 2 * reach, 2 * reach), start - 90, degrees, false);
        sector.Close();
        return kept[(at, start, degrees)] = sector.Detach();
    }
}

/// <summary>How a picture is uncovered as its amount grows from 0 to 1.</summary>
public enum Fill { FromLeft, FromRight, FromBottom, FromTop, Clockwise, CounterClockwise }
