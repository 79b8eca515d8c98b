namespace Veyra.Match3;

/// <summary>Drawings in the colours of a group or a pair. Each is made once, and lives as long as the view that shows it.</summary>
sealed class InkedSprites
{
    readonly Dictionary<(Sprite Drawing, Color Ink), Sprite> made = [];

    /// <param name="inks">By number; beyond its end it begins anew, and without any the drawing keeps its own colour.</param>
    public Sprite Get(Sprite drawing, IReadOnlyList<Color> inks, int number)
    {
        if (inks.Count == 0) return drawing;
        var ink = inks[(number % inks.Count + inks.Count) % inks.Count];
        if (!made.TryGetValue((drawing, ink), out var sprite)) made[(drawing, ink)] = sprite = drawing.WithInk(ink);
        return sprite;
    }

    public void Drop()
    {
        foreach (var sprite in made.Values) EngineObject.Destroy(sprite);
        made.Clear();
    }
}
