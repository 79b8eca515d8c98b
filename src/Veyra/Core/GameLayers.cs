namespace Veyra.Core;

/// <summary>The layers that the game's cameras tell apart.</summary>
public static class GameLayers
{
    /// <summary>Where things go that nobody places: onto the screens, so that characters from the pool are seen there.</summary>
    public const Layer Default = Layer.UI;

    public const Layer Characters = Layer.Characters;
    public const Layer UI = Layer.UI;
    public const Layer Headshot = Layer.Headshot;
    public const Layer Debug = Layer.Debug;
}
