using System.IO.Compression;
using System.Security.Cryptography;
using System.Text;
using Engine;

namespace Larkspur.SaveData;

/// <summary>
/// A processing step between a profile's text and its file. Closing a stream that it returns also closes the wrapped one.
/// </summary>
public abstract class DataProcessorBase : SettingsAsset
{
    /// <summary>Returns a stream that processes what is read from the input.</summary>
    public abstract Stream LoadData(Stream _input);

    /// <summary>Returns a stream that processes what is written to it and passes it on.</summary>
    public abstract Stream SaveData(Stream _output);

    public virtual void CloseStream(Stream _stream) => _stream.Dispose();
}

/// <summary>Compresses with gzip (RFC 1952).</summary>
public sealed class CompressionProcessor : DataProcessorBase
{
    [Authored] CompressionLevel compression = CompressionLevel.Fastest;

    [NotAuthored] public CompressionLevel Compression { get => compression; set => compression = value; }

    public override Stream LoadData(Stream _input) => new GZipStream(_input, CompressionMode.Decompress);

    public override Stream SaveData(Stream _output) => new GZipStream(_output, compression);
}

/// <summary>
/// Encrypts with AES-256 in CBC mode. The key is the SHA-256 hash of one word in the settings file, the initialisation vector the
/// MD5 hash of the other. This stops casual reading and editing of saves, but doesn't protect them from anybody who has the
/// settings.
/// </summary>
public sealed class EncryptionProcessor : DataProcessorBase
{
    [Authored] string primaryKey = "", secondaryKey = "";
    [Authored] PaddingMode paddingMode = PaddingMode.PKCS7;

    [NotAuthored] public string? PrimaryKey { get => primaryKey; set => primaryKey = value ?? ""; }
    [NotAuthored] public string? SecondaryKey { get => secondaryKey; set => secondaryKey = value ?? ""; }
    [NotAuthored] public PaddingMode PaddingMode { get => paddingMode; set => paddingMode = value; }

    public override Stream LoadData(Stream _input)
    {
        using var cipher = CreateCipher();
        return new CryptoStream(_input, cipher.CreateDecryptor(), CryptoStreamMode.Read);
    }

    public override Stream SaveData(Stream _output)
    {
        using var cipher = CreateCipher();
        return new CryptoStream(_output, cipher.CreateEncryptor(), CryptoStreamMode.Write);
    }

    public override void CloseStream(Stream _stream)
    {
        if (_stream is not CryptoStream cipherStream)
            throw new ArgumentException("EncryptionProcessor can't close a stream that is not one of its cipher streams");
        if (cipherStream.CanWrite && !cipherStream.HasFlushedFinalBlock) cipherStream.FlushFinalBlock();
        cipherStream.Dispose();
    }

    Aes CreateCipher()
    {
        if (primaryKey == "" || secondaryKey == "")
            throw new InvalidOperationException($"{this} has no key words: set primaryKey and secondaryKey in its settings file");
        var cipher = Aes.Create();
        cipher.Mode = CipherMode.CBC;
        cipher.Padding = paddingMode;
        cipher.Key = SHA256.HashData(Encoding.UTF8.GetBytes(primaryKey));
        cipher.IV = MD5.HashData(Encoding.UTF8.GetBytes(secondaryKey));
        return cipher;
    }
}

/// <summary>The chain of processors between a profile and its file; the first is the closest to the file.</summary>
public sealed class DataProcessingBlock : SettingsAsset
{
    [Authored] DataProcessorBase[] processors = [];

    [NotAuthored] public DataProcessorBase[] Processors
    {
        get => processors;
        set => AssignProcessors(value);
    }

    /// <summary>Removes null entries; the others keep their order.</summary>
    public void AssignProcessors(IEnumerable<DataProcessorBase?>? _processors) =>
        processors = [.. (_processors ?? []).Where(processor => processor != null)!];

    protected override void OnLoaded() => AssignProcessors(processors);
}

/// <summary>Nested streams. Closes all of them, from the innermost outwards, even if closing one fails.</summary>
sealed class ProcessorLayers(Stream outermost) : IDisposable
{
    readonly Stack<(DataProcessorBase Processor, Stream Stream)> layers = new();

    public Stream Innermost { get; private set; } = outermost;

    public void Add(DataProcessingBlock? block, Func<DataProcessorBase, Stream, Stream> wrap)
    {
        if (block == null) return;
        foreach (var processor in block.Processors)
        {
            Innermost = wrap(processor, Innermost);
            layers.Push((processor, Innermost));
        }
    }

    public void Dispose()
    {
        Exception? failure = null;
        while (layers.TryPop(out var layer))
        {
            try { layer.Processor.CloseStream(layer.Stream); }
            catch (Exception raised) { failure ??= raised; }
        }
        if (failure != null) System.Runtime.ExceptionServices.ExceptionDispatchInfo.Throw(failure);
    }
}
