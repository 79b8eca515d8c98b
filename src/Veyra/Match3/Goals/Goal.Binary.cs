namespace Veyra.Match3;

partial class Goal
{
    /// <summary>Reads a goal of whatever class the data names.</summary>
    public static Goal GenerateFromBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData)
    {
        var goal = BinaryKinds.Create<Goal>(_serializeData.ReadStringCache(_stream), "goal");
        goal.Name = goal.GetType().Name;
        goal.DeserializeBinary(_stream, _serializeData);
        return goal;
    }

    public virtual void SerializeBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData) =>
        _serializeData.WriteStringCache(_stream, GetType().FullName!);

    public virtual void DeserializeBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData) { }
}
