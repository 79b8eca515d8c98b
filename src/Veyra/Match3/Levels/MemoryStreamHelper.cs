using System.Buffers.Binary;

namespace Veyra.Match3;

/// <summary>Reads and writes the plain values of binary levels: little-endian, and checked against their bounds.</summary>
public static class MemoryStreamHelper
{
    public static void WriteInt32(this MemoryStream _stream, int _value)
    {
        Span<byte> bytes = stackalloc byte[sizeof(int)];
        BinaryPrimitives.WriteInt32LittleEndian(bytes, _value);
        _stream.Write(bytes);
    }

    public static void WriteUShortSafe(this MemoryStream _stream, int _value)
    {
        if (_value is < ushort.MinValue or > ushort.MaxValue) throw new ArgumentOutOfRangeException(nameof(_value), $"Ushort value is out of bounds {_value}");
        _stream.WriteByte((byte)_value);
        _stream.WriteByte((byte)(_value >> 8));
    }

    public static void WriteByteSafe(this MemoryStream _stream, int _value)
    {
        if (_value is < byte.MinValue or > byte.MaxValue) throw new ArgumentOutOfRangeException(nameof(_value), $"Byte value is out of bounds {_value}");
        _stream.WriteByte((byte)_value);
    }

    public static void WriteBool(this MemoryStream _stream, bool _value) => _stream.WriteByte(_value ? (byte)1 : (byte)0);

    public static int ReadInt32(this MemoryStream _stream) => BinaryPrimitives.ReadInt32LittleEndian(Take(_stream, sizeof(int)));

    public static int ReadUShort(this MemoryStream _stream) => BinaryPrimitives.ReadUInt16LittleEndian(Take(_stream, sizeof(ushort)));

    public static float ReadFloat(this MemoryStream _stream) => BinaryPrimitives.ReadSingleLittleEndian(Take(_stream, sizeof(float)));

    /// <summary>True for 1 alone.</summary>
    public static bool ReadBool(this MemoryStream _stream) => _stream.ReadByte() == 1;

    public static TileColour ReadColour(this MemoryStream _stream)
    {
        var colour = (TileColour)_stream.ReadByte();
        return Enum.IsDefined(colour) ? colour : throw new InvalidDataException($"The level data is damaged at byte {_stream.Position}: there is no colour {(int)colour}.");
    }

    /// <summary>Refuses a number of records that the rest of the data can't hold, before anything is made for them.</summary>
    /// <param name="_recordSize">The fewest bytes that one of them takes.</param>
    public static int CheckCount(this MemoryStream _stream, int _count, int _recordSize, string _what)
    {
        long left = _stream.Length - _stream.Position;
        if (_count < 0 || (long)_count * _recordSize > left)
            throw new InvalidDataException($"The level data is damaged at byte {_stream.Position}: it announces {_count} {_what}, and {left} bytes are left.");
        return _count;
    }

    static byte[] Take(MemoryStream stream, int count)
    {
        var bytes = new byte[count];
        long at = stream.Position;
        if (stream.Read(bytes) < count) throw new InvalidDataException($"The level data ends at byte {stream.Length}, in the middle of a value that begins at byte {at}.");
        return bytes;
    }
}
