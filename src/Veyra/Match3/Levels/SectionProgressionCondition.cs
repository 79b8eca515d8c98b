namespace Veyra.Match3;

/// <summary>Something that has to hold before play moves on to the next section.</summary>
public abstract class SectionProgressionCondition : SettingsAsset
{
    /// <summary>A fingerprint of what it asks for.</summary>
    public abstract int SettingsHash { get; }

    public abstract void OnLevelStart(BoardController _boardController);

    /// <summary>When its section comes into play.</summary>
    public abstract void OnActivated(BoardController _boardController);

    /// <summary>When its section is left.</summary>
    public abstract void OnDeactivated(BoardController _boardController);

    public abstract bool CanProgress(BoardController _boardController);

    /// <summary>A condition for other goals, which stand for the original ones in the same order.</summary>
    public virtual SectionProgressionCondition Clone(IReadOnlyList<Goal?> _originalGoals, IReadOnlyList<Goal> _clonedGoals) =>
        (SectionProgressionCondition)MemberwiseClone();

    /// <summary>Reads a condition of whatever class the data names.</summary>
    public static SectionProgressionCondition GenerateFromBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData)
    {
        var condition = BinaryKinds.Create<SectionProgressionCondition>(_serializeData.ReadStringCache(_stream), "LevelSection");
        condition.DeserializeBinary(_stream, _serializeData);
        return condition;
    }

    public virtual void SerializeBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData) =>
        _serializeData.WriteStringCache(_stream, GetType().FullName!);

    public abstract void DeserializeBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData);
}
