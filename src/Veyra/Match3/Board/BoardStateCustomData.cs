namespace Veyra.Match3;

/// <summary>Numbers that belong to a board rather than to one of its pieces.</summary>
public sealed class BoardStateCustomData
{
    readonly Dictionary<CustomDataType, int> customIntData;

    public BoardStateCustomData() => customIntData = [];

    BoardStateCustomData(BoardStateCustomData source) => customIntData = new(source.customIntData);

    public int GetInt(CustomDataType customDataType, int fallback) => customIntData.GetValueOrDefault(customDataType, fallback);

    public void SetInt(CustomDataType customDataType, int value) => customIntData[customDataType] = value;

    public BoardStateCustomData Clone() => new(this);
}

/// <summary>Numbers that the rules of a kind keep for a whole board.</summary>
public enum CustomDataType
{
    JellyTurnCount = 0,
    JellyLastDestroyedTurn = 1,

    /// <summary>1 when a wall has been switched on since the last check.</summary>
    ElectricWallsChanged = 2,
}
