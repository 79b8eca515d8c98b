namespace Larkspur.Utilities;

/// <summary>Turns objects into JSON text and back.</summary>
public interface IJSONProcessor
{
    string SerialiseObject(object _obj);
    T? DeserialiseObject<T>(string _json);

    /// <summary>Overwrites the fields that the text holds and leaves the others alone.</summary>
    void PopulateObject(object _obj, string _json);
}
