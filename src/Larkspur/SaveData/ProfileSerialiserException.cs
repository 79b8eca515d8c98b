namespace Larkspur.SaveData;

/// <summary>A serialiser refused a profile.</summary>
public sealed class ProfileSerialiserException : Exception
{
    public ProfileSerialiserException() { }

    public ProfileSerialiserException(string _message) : base(_message) { }
}
