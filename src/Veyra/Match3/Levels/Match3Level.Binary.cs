using System.Buffers.Binary;
using System.Text;

namespace Veyra.Match3;

partial class Match3Level
{
    /// <summary>The supported version of binary levels.</summary>
    public static readonly int BinaryLevelVersion = 0;

    /// <summary>Squares times layers. No level comes near it, but a single corrupt position would far exceed it.</summary>
    const int LargestBoard = 1 << 14;

    /// <summary>The highest layer that a cell can be on. The ground is on layer 0.</summary>
    private protected const int HighestLayer = 15;

    /// <summary>The assets that <see cref="LoadBinaryLevel"/> has loaded.</summary>
    readonly List<SettingsAsset> binaryLoadedAssets = [];

    /// <summary>Reads the level from the compact format in which levels are downloaded.</summary>
    /// <exception cref="InvalidDataException">The data is corrupt, or of another version. The level is then unusable.</exception>
    public async Task LoadBinaryLevel(byte[] bytes)
    {
        var stream = new MemoryStream(bytes, writable: false);
        int version = stream.ReadInt32();
        if (version != BinaryLevelVersion) throw new InvalidDataException($"Invalid map version {version} expected {BinaryLevelVersion}");
        var tables = new BinarySerializeData();
        await tables.LoadReferencesAndCache(stream);
        binaryLoadedAssets.AddRange(tables.LoadedReferenceMap);
        try
        {
            ReadRules(stream);
            ReadPieces(stream, tables);
            ReadGoalsAndSpawners(stream, tables);
            RecalculateBounds();
            if (Cells.FirstOrDefault(cell => cell.Position.Z > HighestLayer) is { Cell: not null } stray)
                throw new InvalidDataException($"The level data is damaged: {stray} lies above layer {HighestLayer}.");
            var size = Bounds.Size;
            if ((long)size.X * size.Y * size.Z > LargestBoard)
                throw new InvalidDataException(
                    $"The level data is damaged: its pieces lie on {size.X} x {size.Y} squares with {size.Z} layers.");
        }
        catch
        {
            UnloadBinaryLoadedAssets();
            throw;
        }
    }

    /// <summary>Releases the assets that <see cref="LoadBinaryLevel"/> has loaded.</summary>
    public void UnloadBinaryLoadedAssets()
    {
        foreach (var asset in binaryLoadedAssets) ContentCatalogue.Release(asset);
        binaryLoadedAssets.Clear();
    }

    void ReadRules(MemoryStream stream)
    {
        TurnCount = stream.ReadUShort();
        Difficulty = (Match3LevelDifficulty)stream.ReadByte();
        InfiniteTurns = stream.ReadBool();
        PreventLosingAllLives = stream.ReadBool();
        UseAvailableColourAsInitialSpawn = stream.ReadBool();
        PrioritiseGoals = stream.ReadBool();
        FixedSeed = stream.ReadInt32();
        CustomSpawnsPerAutoMatch = stream.ReadInt32();
        AvailableColourTiles = ReadColours(stream);
        InitialSpawnColourTiles = ReadColours(stream);
    }

    static AvailableColour[] ReadColours(MemoryStream stream) => ReadRecords(stream, stream.ReadByte(), 5, "colours", () =>
    {
        float amount = stream.ReadFloat();
        if (!AvailableColour.IsWeight(amount))
            throw new InvalidDataException($"The level data is damaged at byte {stream.Position}: {amount} is no weight of a colour.");
        return new AvailableColour { Colour = stream.ReadColour(), AmountAvailable = amount };
    });

    void ReadPieces(MemoryStream stream, BinarySerializeData tables)
    {
        Walls = ReadRecords(stream, stream.ReadByte(), 5, "walls", () =>
            new LevelWall { Position = new Int2(stream.ReadUShort(), stream.ReadUShort()), Horizontal = stream.ReadBool() });
        PreventShufflePositions = ReadRecords(stream, stream.ReadByte(), 8, "positions",
            () => new Int2(stream.ReadInt32(), stream.ReadInt32()));
        Tiles = ReadRecords(stream, stream.ReadUShort(), 4, "tiles", () => new LevelTile
        {
            Position = new Int2(stream.ReadByte(), stream.ReadByte()),
            Parameters = stream.ReadBool() ? tables.ReadStringCache(stream) : null,
            Tile = tables.ReadAssetReference<TileFactory>(stream),
        });
        Cells = ReadRecords(stream, stream.ReadUShort(), 5, "cells", () => new LevelCell
        {
            Position = new Int3(stream.ReadByte(), stream.ReadByte(), stream.ReadByte()),
            Parameters = stream.ReadBool() ? tables.ReadStringCache(stream) : null,
            Cell = tables.ReadAssetReference<CellFactory>(stream),
        });
    }

    void ReadGoalsAndSpawners(MemoryStream stream, BinarySerializeData tables)
    {
        Goals =
            ReadRecords(stream, stream.ReadUShort(), 1, "goals", () => stream.ReadBool() ? Goal.GenerateFromBinary(stream, tables) : null);
        Spawners = ReadRecords(stream, stream.ReadUShort(), 1, "spawners",
            () => stream.ReadBool() ? Spawner.GenerateFromBinary(stream, tables) : null);
        Sections = ReadRecords(stream, stream.ReadUShort(), 4, "sections", () =>
        {
            var section = new LevelSection(new Int2(stream.ReadByte(), stream.ReadByte()));
            SectionProgressionCondition ReadCondition() => SectionProgressionCondition.GenerateFromBinary(stream, tables);
            section.SetConditions(ReadRecords(stream, stream.ReadUShort(), 1, "conditions", ReadCondition));
            return section;
        });
    }

    /// <param name="recordSize">The minimum size of a record in bytes.</param>
    internal static T[] ReadRecords<T>(MemoryStream stream, int count, int recordSize, string what, Func<T> read)
    {
        var records = new T[stream.CheckCount(count, recordSize, what)];
        for (int i = 0; i < records.Length; i++) records[i] = read();
        return records;
    }

    /// <summary>A binary level's tables of strings and assets. The rest of the data refers to them by number.</summary>
    public sealed class BinarySerializeData
    {
        const int MostCachedTexts = 255;

        readonly Dictionary<SettingsAsset, int> referenceMap = [];
        readonly List<SettingsAsset> orderedReferenceList = [];
        readonly Dictionary<string, int> stringMap = [];
        readonly List<string> orderedStringList = [];
        string[] loadedStringMap = [];

        /// <summary>The assets loaded from a file, by number.</summary>
        public SettingsAsset[] LoadedReferenceMap { get; private set; } = [];

        /// <summary>The assets referred to while writing, by number.</summary>
        public IReadOnlyList<SettingsAsset> OrderedReferenceList => orderedReferenceList;

        /// <summary>The strings used while writing, by number.</summary>
        public IReadOnlyList<string> OrderedStringList => orderedStringList;

        public static void WriteString(MemoryStream stream, string text)
        {
            byte[] bytes = Encoding.ASCII.GetBytes(text);
            stream.WriteUShortSafe(bytes.Length);
            stream.Write(bytes);
        }

        public static string ReadString(MemoryStream stream)
        {
            var bytes = new byte[stream.CheckCount(stream.ReadUShort(), 1, "letters")];
            stream.ReadExactly(bytes);
            return Encoding.ASCII.GetString(bytes);
        }

        /// <summary>Writes the string's number in the table. Once the table is full, new strings are written out after a 0.</summary>
        public void WriteStringCache(MemoryStream stream, string text)
        {
            if (!stringMap.TryGetValue(text, out int index) && orderedStringList.Count < MostCachedTexts)
            {
                stringMap[text] = index = orderedStringList.Count;
                orderedStringList.Add(text);
            }
            else if (!stringMap.ContainsKey(text))
            {
                stream.WriteByte(0);
                WriteString(stream, text);
                return;
            }
            stream.WriteByteSafe(index + 1);
        }

        public string ReadStringCache(MemoryStream stream)
        {
            int number = stream.ReadByte();
            if (number == 0) return ReadString(stream);
            return number > 0 && number <= loadedStringMap.Length ? loadedStringMap[number - 1]
                : throw new InvalidDataException(
                    $"The level data is damaged at byte {stream.Position}: there is no text {number} among {loadedStringMap.Length}.");
        }

        public void WriteReference(MemoryStream stream, SettingsAsset asset)
        {
            if (!referenceMap.TryGetValue(asset, out int id))
            {
                referenceMap[asset] = id = orderedReferenceList.Count;
                orderedReferenceList.Add(asset);
            }
            stream.WriteByteSafe(id);
        }

        public T ReadAssetReference<T>(MemoryStream stream) where T : SettingsAsset
        {
            int id = stream.ReadByte();
            if (id < 0 || id >= LoadedReferenceMap.Length)
                throw new InvalidDataException($"Reference ID is out of bounds! {id} >= {LoadedReferenceMap.Length}");
            var asset = LoadedReferenceMap[id];
            return asset as T
                ?? throw new InvalidDataException(
                    $"Reference is is wrong type, expected {typeof(T).Name} but got {asset.GetType().Name} for asset {asset}");
        }

        /// <summary>Reads the strings and the asset keys, then loads all assets in parallel.</summary>
        public async Task LoadReferencesAndCache(MemoryStream stream)
        {
            loadedStringMap = ReadStrings(stream, "texts");
            string[] keys = ReadStrings(stream, "assets");
            var loads = Array.ConvertAll(keys, Load);
            try { LoadedReferenceMap = await Task.WhenAll(loads); }
            catch
            {
                foreach (var load in loads)
                    if (load.IsCompletedSuccessfully) ContentCatalogue.Release(load.Result);
                throw;
            }

            static async Task<SettingsAsset> Load(string key)
            {
                var asset = await ContentCatalogue.LoadAsync<SettingsAsset>(key);
                return asset.OrNull() ?? throw new InvalidDataException("Asset is null with name: " + key);
            }
        }

        static string[] ReadStrings(MemoryStream stream, string what)
        {
            var texts = new string[stream.CheckCount(stream.ReadByte(), sizeof(ushort), what)];
            for (int i = 0; i < texts.Length; i++) texts[i] = ReadString(stream);
            return texts;
        }
    }
}

/// <summary>Creates objects of the classes that a binary level names. Only the game's own classes are allowed.</summary>
static class BinaryKinds
{
    /// <param name="family">What to call them in error messages.</param>
    public static T Create<T>(string className, string family) where T : class
    {
        var kind = TypeCatalogue.Types.FirstOrDefault(type => type.FullName == className)
            ?? throw new InvalidDataException($"Unable to find {family} type {className}");
        if (kind.IsAbstract || !typeof(T).IsAssignableFrom(kind))
            throw new InvalidDataException($"Unable to create {family} of type {className}");
        return (T)Activator.CreateInstance(kind, nonPublic: true)!;
    }
}

/// <summary>Reads and writes the values of binary levels: little-endian, with range checks.</summary>
public static class MemoryStreamHelper
{
    public static void WriteInt32(this MemoryStream stream, int value)
    {
        Span<byte> bytes = stackalloc byte[sizeof(int)];
        BinaryPrimitives.WriteInt32LittleEndian(bytes, value);
        stream.Write(bytes);
    }

    public static void WriteUShortSafe(this MemoryStream stream, int value)
    {
        if (value is < ushort.MinValue or > ushort.MaxValue)
            throw new ArgumentOutOfRangeException(nameof(value), $"Ushort value is out of bounds {value}");
        stream.WriteByte((byte)value);
        stream.WriteByte((byte)(value >> 8));
    }

    public static void WriteByteSafe(this MemoryStream stream, int value)
    {
        if (value is < byte.MinValue or > byte.MaxValue)
            throw new ArgumentOutOfRangeException(nameof(value), $"Byte value is out of bounds {value}");
        stream.WriteByte((byte)value);
    }

    public static void WriteBool(this MemoryStream stream, bool value) => stream.WriteByte(value ? (byte)1 : (byte)0);

    public static int ReadInt32(this MemoryStream stream) => BinaryPrimitives.ReadInt32LittleEndian(Take(stream, sizeof(int)));

    public static int ReadUShort(this MemoryStream stream) => BinaryPrimitives.ReadUInt16LittleEndian(Take(stream, sizeof(ushort)));

    public static float ReadFloat(this MemoryStream stream) => BinaryPrimitives.ReadSingleLittleEndian(Take(stream, sizeof(float)));

    /// <summary>True only for 1.</summary>
    public static bool ReadBool(this MemoryStream stream) => stream.ReadByte() == 1;

    public static TileColour ReadColour(this MemoryStream stream)
    {
        var colour = (TileColour)stream.ReadByte();
        return Enum.IsDefined(colour)
            ? colour
            : throw new InvalidDataException($"The level data is damaged at byte {stream.Position}: there is no colour {(int)colour}.");
    }

    /// <summary>Rejects a record count that the remaining data can't hold, before any memory is allocated for it.</summary>
    /// <param name="recordSize">The minimum size of a record in bytes.</param>
    public static int CheckCount(this MemoryStream stream, int count, int recordSize, string what)
    {
        long left = stream.Length - stream.Position;
        if (count < 0 || (long)count * recordSize > left)
            throw new InvalidDataException(
                $"The level data is damaged at byte {stream.Position}: it announces {count} {what}, and {left} bytes are left.");
        return count;
    }

    static byte[] Take(MemoryStream stream, int count)
    {
        var bytes = new byte[count];
        long at = stream.Position;
        if (stream.Read(bytes) < count)
            throw new InvalidDataException(
                $"The level data ends at byte {stream.Length}, in the middle of a value that begins at byte {at}.");
        return bytes;
    }
}
