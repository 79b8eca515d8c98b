namespace Veyra.Match3;

/// <summary>Numbers that the rules of a kind keep for a whole board.</summary>
public enum CustomDataType
{
    JellyTurnCount = 0,
    JellyLastDestroyedTurn = 1,

    /// <summary>1 when a wall has been switched on since they were last looked at.</summary>
    ElectricWallsChanged = 2,
}
