namespace Larkspur.SaveData;

/// <summary>Turns profiles into bytes and back. False means that it refused.</summary>
public interface IProfileSerialiser
{
    bool SerialiseProfile(Stream _output, DataProfile _toSerialise);
    bool DeserialiseProfile(Stream _input, DataProfile _toFill);
}
