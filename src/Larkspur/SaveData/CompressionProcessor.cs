using System.IO.Compression;
using Engine;

namespace Larkspur.SaveData;

/// <summary>Compresses with gzip (RFC 1952).</summary>
public sealed class CompressionProcessor : DataProcessorBase
{
    [Authored] CompressionLevel compression = CompressionLevel.Fastest;

    [NotAuthored] public CompressionLevel Compression { get => compression; set => compression = value; }

    public override Stream LoadData(Stream _input) => new GZipStream(_input, CompressionMode.Decompress);

    public override Stream SaveData(Stream _output) => new GZipStream(_output, compression);
}
