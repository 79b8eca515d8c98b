namespace Veyra.Match3;

/// <summary>Numbers that the rules of a kind keep for a whole board.</summary>
public enum CustomDataType
{
    JellyTurnCount = 0,
    JellyLastDestroyedTurn = 1,
}
