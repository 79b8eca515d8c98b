namespace Veyra.Match3;

/// <summary>Numbers that belong to a board rather than to one of its pieces.</summary>
public sealed class BoardStateCustomData
{
    readonly Dictionary<CustomDataType, int> customIntData;

    public BoardStateCustomData() => customIntData = [];

    BoardStateCustomData(BoardStateCustomData source) => customIntData = new(source.customIntData);

    public int GetInt(CustomDataType _customDataType, int _default) => customIntData.GetValueOrDefault(_customDataType, _default);

    public void SetInt(CustomDataType _customDataType, int _value) => customIntData[_customDataType] = _value;

    public BoardStateCustomData Clone() => new(this);
}
