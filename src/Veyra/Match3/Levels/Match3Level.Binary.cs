namespace Veyra.Match3;

partial class Match3Level
{
    /// <summary>The version of binary levels that is understood.</summary>
    public static readonly int BinaryLevelVersion = 0;

    /// <summary>Squares times layers. No level comes near it, but one damaged place would reach far beyond.</summary>
    const int LargestBoard = 1 << 14;

    /// <summary>What was loaded for this level from its binary form.</summary>
    readonly List<SettingsAsset> binaryLoadedAssets = [];

    /// <summary>Fills the level from its compact form, in which levels are downloaded.</summary>
    /// <exception cref="InvalidDataException">The data is damaged, or of another version. The level is then of no use.</exception>
    public async Task LoadBinaryLevel(byte[] _bytes)
    {
        var stream = new MemoryStream(_bytes, writable: false);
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
            var size = Bounds.Size;
            if ((long)size.X * size.Y * size.Z > LargestBoard)
                throw new InvalidDataException($"The level data is damaged: its pieces lie on {size.X} x {size.Y} squares with {size.Z} layers.");
        }
        catch
        {
            UnloadBinaryLoadedAssets();
            throw;
        }
    }

    /// <summary>Releases what <see cref="LoadBinaryLevel"/> has loaded.</summary>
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
        return new AvailableColour { Colour = stream.ReadColour(), AmountAvailable = amount };
    });

    void ReadPieces(MemoryStream stream, BinarySerializeData tables)
    {
        Walls = ReadRecords(stream, stream.ReadByte(), 5, "walls", () =>
            new LevelWall { Position = new Int2(stream.ReadUShort(), stream.ReadUShort()), Horizontal = stream.ReadBool() });
        PreventShufflePositions = ReadRecords(stream, stream.ReadByte(), 8, "positions", () => new Int2(stream.ReadInt32(), stream.ReadInt32()));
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
        Goals = ReadRecords(stream, stream.ReadUShort(), 1, "goals", () => stream.ReadBool() ? Goal.GenerateFromBinary(stream, tables) : null);
        Spawners = ReadRecords(stream, stream.ReadUShort(), 1, "spawners", () => stream.ReadBool() ? Spawner.GenerateFromBinary(stream, tables) : null);
        Sections = ReadRecords(stream, stream.ReadUShort(), 4, "sections", () =>
        {
            var section = new LevelSection(new Int2(stream.ReadByte(), stream.ReadByte()));
            section.SetConditions(ReadRecords(stream, stream.ReadUShort(), 1, "conditions", () => SectionProgressionCondition.GenerateFromBinary(stream, tables)));
            return section;
        });
    }

    /// <param name="recordSize">The fewest bytes that a record takes.</param>
    internal static T[] ReadRecords<T>(MemoryStream stream, int count, int recordSize, string what, Func<T> read)
    {
        var records = new T[stream.CheckCount(count, recordSize, what)];
        for (int i = 0; i < records.Length; i++) records[i] = read();
        return records;
    }
}
