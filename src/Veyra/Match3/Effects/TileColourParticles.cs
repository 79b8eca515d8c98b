namespace Veyra.Match3;

/// <summary>Gives particles the colour of the piece out of which they fly.</summary>
public sealed class TileColourParticles : Component
{
    [Authored] Dictionary<TileColour, Color> colours = [];
    [Authored] List<ParticleSystem> systems = [];

    /// <summary>Colours what is born from now on. A colour without an entry shows white.</summary>
    public void Show(TileColour _colour)
    {
        var colour = colours.TryGetValue(_colour, out var found) ? found : Color.White;
        foreach (var system in systems) system.StartColor = colour;
    }
}
