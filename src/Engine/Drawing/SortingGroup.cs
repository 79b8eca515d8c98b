namespace Engine;

/// <summary>
/// Draws everything below its object as one piece: others cover all of it or none, and orders within it count only there.
/// </summary>
public sealed class SortingGroup : Component
{
    public SortingLayer SortingLayer = SortingLayer.Default;

    public int SortingOrder;

    internal readonly DrawList Members = new();
}
