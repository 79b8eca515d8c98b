namespace Veyra.Core;

public static class VeyraConsts
{
    public static class Debug
    {
        /// <summary>Shows parts of scenes that are for developers only.</summary>
        public static bool IsDebugMode => false;
    }
}

/// <summary>The layers that the game's cameras distinguish.</summary>
public static class GameLayers
{
    /// <summary>For objects that nobody assigns to a layer: the interface's, so that pooled characters are visible on screens.</summary>
    public const Layer Default = Layer.UI;

    public const Layer Characters = Layer.Characters;
    public const Layer UI = Layer.UI;
    public const Layer Headshot = Layer.Headshot;
    public const Layer Debug = Layer.Debug;
}

/// <summary>What the game draws on top of what.</summary>
public static class SortingLayers
{
    public const SortingLayer Background = SortingLayer.Background;
    public const SortingLayer Default = SortingLayer.Default;
    public const SortingLayer UI = SortingLayer.UI;
}
