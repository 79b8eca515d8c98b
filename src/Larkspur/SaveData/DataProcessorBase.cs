using Engine;

namespace Larkspur.SaveData;

/// <summary>One step between a profile's text and its file. Closing a stream that it returns closes the wrapped one too.</summary>
public abstract class DataProcessorBase : SettingsAsset
{
    /// <summary>A stream that yields the processed form of what the input yields.</summary>
    public abstract Stream LoadData(Stream _input);

    /// <summary>A stream that processes what is written to it and passes it on.</summary>
    public abstract Stream SaveData(Stream _output);

    public virtual void CloseStream(Stream _stream) => _stream.Dispose();
}
