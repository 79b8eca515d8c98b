using System.Text;
using Engine;

namespace Larkspur.SaveData;

/// <summary>Converts profiles to bytes and back. Returns false if it refuses a profile.</summary>
public interface IProfileSerialiser
{
    bool SerialiseProfile(Stream _output, DataProfile _toSerialise);
    bool DeserialiseProfile(Stream _input, DataProfile _toFill);
}

/// <summary>Writes the authored members of a profile.</summary>
public sealed class EngineJsonProfileSerialiser : JsonProfileSerialiser
{
    protected override string GetProfileJSON(DataProfile _toSerialise) => FieldJson.Write(_toSerialise);

    protected override bool DeserialiseFromJSON(string _data, DataProfile _toFill)
    {
        FieldJson.Fill(_toFill, _data);
        return true;
    }

    public override string ToString() => nameof(EngineJsonProfileSerialiser);
}

/// <summary>Writes profiles as JSON in UTF-8 with a byte-order mark.</summary>
public abstract class JsonProfileSerialiser : IProfileSerialiser
{
    public virtual bool SerialiseProfile(Stream _output, DataProfile _toSerialise)
    {
        string text = GetProfileJSON(_toSerialise);
        if (string.IsNullOrWhiteSpace(text)) return false;
        using var writer = new StreamWriter(_output, new UTF8Encoding(encoderShouldEmitUTF8Identifier: true), leaveOpen: true);
        writer.Write(text);
        return true;
    }

    public virtual bool DeserialiseProfile(Stream _input, DataProfile _toFill)
    {
        using var reader = new StreamReader(_input, Encoding.UTF8, leaveOpen: true);
        // A cipher with zero padding leaves zeros after the text.
        string text = reader.ReadToEnd().TrimEnd('\0');
        return !string.IsNullOrWhiteSpace(text) && DeserialiseFromJSON(text, _toFill);
    }

    protected abstract string GetProfileJSON(DataProfile _toSerialise);

    protected abstract bool DeserialiseFromJSON(string _data, DataProfile _toFill);
}

/// <summary>A serialiser refused a profile.</summary>
public sealed class ProfileSerialiserException : Exception
{
    public ProfileSerialiserException() { }

    public ProfileSerialiserException(string _message) : base(_message) { }
}
