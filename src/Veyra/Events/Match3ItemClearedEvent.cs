namespace Veyra.Events;

/// <summary>A piece of the board in play has counted as cleared.</summary>
public struct Match3ItemClearedEvent
{
    /// <summary>The name of the piece's archetype.</summary>
    public string ItemId;
}
