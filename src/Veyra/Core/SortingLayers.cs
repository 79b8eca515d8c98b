namespace Veyra.Core;

/// <summary>What the game draws over what.</summary>
public static class SortingLayers
{
    public const SortingLayer Background = SortingLayer.Background;
    public const SortingLayer Default = SortingLayer.Default;
    public const SortingLayer UI = SortingLayer.UI;
}
