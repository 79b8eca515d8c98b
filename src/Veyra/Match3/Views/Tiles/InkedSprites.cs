namespace Veyra.Match3;

/// <summary>Drawings in the colour of a group or pair. Each is created once, and lives as long as the view that shows it.</summary>
sealed class InkedSprites
{
    readonly Dictionary<(Sprite Drawing, Color Ink), Sprite> made = [];

    /// <param name="inks">By number, starting again after the last one. If there are none, the drawing keeps its own colour.</param>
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
