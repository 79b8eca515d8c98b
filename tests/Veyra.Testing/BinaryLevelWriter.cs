using Veyra.Match3;

namespace Veyra.Tests.Match3;

/// <summary>Writes levels in the binary format, which the game itself only reads.</summary>
static class BinaryLevelWriter
{
    public static byte[] Write(Match3Level level)
    {
        var tables = new Match3Level.BinarySerializeData();
        var body = new MemoryStream();
        body.WriteUShortSafe(level.TurnCount);
        body.WriteByteSafe((int)level.Difficulty);
        body.WriteBool(level.InfiniteTurns);
        body.WriteBool(level.PreventLosingAllLives);
        body.WriteBool(level.UseAvailableColourAsInitialSpawn);
        body.WriteBool(level.PrioritiseGoals);
        body.WriteInt32(level.FixedSeed);
        body.WriteInt32(level.CustomSpawnsPerAutoMatch);
        WriteColours(body, level.AvailableColourTiles);
        WriteColours(body, level.InitialSpawnColourTiles);
        body.WriteByteSafe(level.Walls.Length);
        foreach (var wall in level.Walls)
        {
            body.WriteUShortSafe(wall.Position.X);
            body.WriteUShortSafe(wall.Position.Y);
            body.WriteBool(wall.Horizontal);
        }
        body.WriteByteSafe(level.PreventShufflePositions.Length);
        foreach (var position in level.PreventShufflePositions)
        {
            body.WriteInt32(position.X);
            body.WriteInt32(position.Y);
        }
        body.WriteUShortSafe(level.Tiles.Length);
        foreach (var tile in level.Tiles) WriteEntry(body, tables, [tile.Position.X, tile.Position.Y], tile.Parameters, tile.Tile!);
        body.WriteUShortSafe(level.Cells.Length);
        foreach (var cell in level.Cells)
            WriteEntry(body, tables, [cell.Position.X, cell.Position.Y, cell.Position.Z], cell.Parameters, cell.Cell!);
        body.WriteUShortSafe(level.Goals.Length);
        foreach (var goal in level.Goals)
        {
            body.WriteBool(goal != null);
            goal?.SerializeBinary(body, tables);
        }
        body.WriteUShortSafe(level.Spawners.Length);
        foreach (var spawner in level.Spawners)
        {
            body.WriteBool(spawner is not null);
            spawner?.SerializeBinary(body, tables);
        }
        body.WriteUShortSafe(level.Sections.Length);
        foreach (var section in level.Sections)
        {
            body.WriteByteSafe(section.Position.X);
            body.WriteByteSafe(section.Position.Y);
            body.WriteUShortSafe(section.ProgressionConditions.Count);
            foreach (var condition in section.ProgressionConditions) condition!.SerializeBinary(body, tables);
        }

        var file = new MemoryStream();
        file.WriteInt32(Match3Level.BinaryLevelVersion);
        file.WriteByteSafe(tables.OrderedStringList.Count);
        foreach (string text in tables.OrderedStringList) Match3Level.BinarySerializeData.WriteString(file, text);
        file.WriteByteSafe(tables.OrderedReferenceList.Count);
        foreach (var asset in tables.OrderedReferenceList) Match3Level.BinarySerializeData.WriteString(file, asset.Address);
        body.WriteTo(file);
        return file.ToArray();
    }

    static void WriteColours(MemoryStream body, Match3Level.AvailableColour[] colours)
    {
        body.WriteByteSafe(colours.Length);
        foreach (var colour in colours)
        {
            body.WriteInt32(BitConverter.SingleToInt32Bits(colour.AmountAvailable));
            body.WriteByteSafe((int)colour.Colour);
        }
    }

    static void WriteEntry(MemoryStream body, Match3Level.BinarySerializeData tables,
        int[] position, string? parameters, SettingsAsset factory)
    {
        foreach (int part in position) body.WriteByteSafe(part);
        body.WriteBool(parameters is not null);
        if (parameters is not null) tables.WriteStringCache(body, parameters);
        tables.WriteReference(body, factory);
    }
}
