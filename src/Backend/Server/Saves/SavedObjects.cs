using System.Text;
using Backend.Transport;
using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <summary>Identifies something that a player has saved.</summary>
readonly record struct SaveKey(string Store, string Name)
{
    /// <summary>The game's three kinds of storage, and one that only the server sees.</summary>
    public const string Objects = "objects", PlayerData = "data", Files = "files", Private = "server";

    public static readonly SaveKey
        CoreData = new(Objects, "CoreData"),
        SecondaryData = new(Objects, "SecondaryData"),
        Goals = new(Objects, "Goals"),
        Dev = new(Objects, "Dev"),
        GenericData = new(PlayerData, "GenericData.json"),
        Narrative = new(PlayerData, "Narrative"),
        Customisation = new(PlayerData, "Customisation"),
        MigrationData = new(Private, "migrationData");
}

/// <summary>A saved value that a call is working on. Changes are written when the call ends.</summary>
sealed class SavedObject
{
    public const string VersionMember = "ObjVer";

    /// <summary>Further ahead than any snapshot that is still waiting in the game to be saved.</summary>
    const long AnswerLead = 1000;

    readonly (string Text, long Saved, long Answered) stored;

    public SavedObject((string Text, long Saved, long Answered)? row)
    {
        IsStored = row != null;
        stored = row ?? ("{}", 0, 0);
        (SavedVersion, AnsweredVersion) = (stored.Saved, stored.Answered);
    }

    public string StoredText => stored.Text;

    /// <summary>Parsed only on demand, since other calls wait meanwhile.</summary>
    public JToken Value { get => field ??= Wire.Parse(stored.Text); private set; }

    /// <summary>Empty if nothing is stored, or if it isn't an object.</summary>
    public JObject Json => Value as JObject ?? [];

    public bool IsStored { get; }
    public bool WasReplaced { get; private set; }

    public long Version
    {
        get => Json.Long(VersionMember);
        set => Json[VersionMember] = value;
    }

    /// <summary>The highest version sent in a save. Functions never change it, so a lost answer can't leave the game behind.</summary>
    public long SavedVersion { get; set; }

    /// <summary>The version in the last answer with this object. A save with a lower one was made before that answer arrived.</summary>
    public long AnsweredVersion { get; private set; }

    public bool HasChanged => Differs(Value.ToText());

    public bool Differs(string text) =>
        (text, SavedVersion, AnsweredVersion) != stored || (WasReplaced && !IsStored);

    public void Replace(JToken value) => (Value, WasReplaced) = (value, true);

    /// <summary>The object for an answer. It replaces the game's own, so its version must stay ahead of the game's snapshots.</summary>
    public JObject ForAnswer()
    {
        AnsweredVersion = Version += AnswerLead;
        return (JObject)Json.DeepClone();
    }
}

/// <summary>What one player has saved.</summary>
sealed class SavedObjects(Sql sql, string player)
{
    public const int MostBytes = 256 * 1024, MostKeys = 64;

    /// <summary>Lists of friends and rivals read each one's name from this, while everybody waits. A season takes up 500 bytes.</summary>
    const int MostCoreBytes = 8 * 1024;

    readonly Dictionary<SaveKey, SavedObject> opened = [];

    public SavedObject Open(SaveKey key)
    {
        const string Query =
            "SELECT json, saved_version, answered_version FROM objects WHERE player = @player AND store = @Store AND name = @Name";
        if (opened.TryGetValue(key, out var known)) return known;
        return opened[key] = new(sql.Row<(string, long, long)>(Query, new { player, key.Store, key.Name }));
    }

    /// <summary>The values from before this call.</summary>
    public List<(string Name, string Json)> Read(string store) =>
        sql.Rows<(string, string)>("SELECT name, json FROM objects WHERE player = @player AND store = @store", new { player, store });

    public List<string> Names(string store) =>
        sql.Rows<string>("SELECT name FROM objects WHERE player = @player AND store = @store ORDER BY name", new { player, store });

    public List<(string Name, long Version)> SavedVersions() => sql.Rows<(string, long)>(
        $"SELECT name, saved_version FROM objects WHERE player = @player AND saved_version > 0 AND store <> '{SaveKey.Files}'",
        new { player });

    /// <summary>Refuses new names if the store would then have too many.</summary>
    public void MakeRoom(string store, IEnumerable<string> names)
    {
        var stored = Names(store);
        int count = stored.Union(names).Count();
        if (count > stored.Count && count > MostKeys) throw new BadArgument($"A player has at most {MostKeys} keys of a kind.");
    }

    public void Delete(SaveKey key)
    {
        opened.Remove(key);
        sql.Run("DELETE FROM objects WHERE player = @player AND store = @Store AND name = @Name", new { player, key.Store, key.Name });
    }

    public void WriteChanges()
    {
        const string Write = """
            INSERT INTO objects VALUES (@player, @Store, @Name, @json, @SavedVersion, @AnsweredVersion) ON CONFLICT (player, store, name)
            DO UPDATE SET json = @json, saved_version = @SavedVersion, answered_version = @AnsweredVersion
            """;
        foreach (var (key, saved) in opened)
        {
            string json = saved.Value.ToText();
            if (!saved.Differs(json)) continue;
            int most = key == SaveKey.CoreData ? MostCoreBytes : MostBytes;
            if (Encoding.UTF8.GetByteCount(json) > most) throw new BadArgument($"{key.Name} is larger than {most / 1024} KB.");
            sql.Run(Write, new { player, key.Store, key.Name, json, saved.SavedVersion, saved.AnsweredVersion });
        }
    }
}
