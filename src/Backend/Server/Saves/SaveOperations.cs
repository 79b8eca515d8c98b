using Backend.Client;
using Backend.Transport;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <summary>Loads and saves objects and player data.</summary>
static class SaveOperations
{
    /// <summary>Player data that is built from the tables on each load. Saves of it are accepted but ignored.</summary>
    static readonly Dictionary<string, Func<Call, JObject>> composed = new()
    {
        ["Notifications.json"] = LoadMailbox,
        ["GiftedLives.json"] = call => call.Friends.DescribeGiftedLives(),
        ["startedNarrativeTasks"] = call => new() { ["startedTasks"] = new JArray(StoryProgress.StartedTasks(call)) },
        ["SaveDataVersions"] = DescribeVersions,
    };

    public static bool IsComposed(SaveKey key) => key.Store == SaveKey.PlayerData && composed.ContainsKey(key.Name);

    public static JObject GetObjects(Call call, Arguments args)
    {
        var objects = call.Saves.Read(SaveKey.Objects).Select(saved => new JProperty(saved.Name, new JRaw(saved.Json)));
        return new() { ["Objects"] = new JObject(objects) };
    }

    public static Done SetObjects(Call call, Arguments args) => Save(call, SaveKey.Objects, args.Object("objects"));

    public static TextsResult GetPlayerData(Call call, Arguments args)
    {
        var keys = args.OptionalTexts("keys");
        var data = composed.Where(entry => IsWanted(entry.Key)).ToDictionary(entry => entry.Key, entry => entry.Value(call).ToText());
        if (keys.Count > 0 && keys.All(data.ContainsKey)) return new(data);      // the game requests the version map before every save
        foreach (var (name, json) in call.Saves.Read(SaveKey.PlayerData))
            if (IsWanted(name)) data[name] = json;
        return new(data);

        bool IsWanted(string name) => keys.Count == 0 || keys.Contains(name);
    }

    /// <param name="args">Already processed by <see cref="ParseTexts"/>.</param>
    public static Done SetPlayerData(Call call, Arguments args) => Save(call, SaveKey.PlayerData, args.Object("data"));

    /// <summary>Player data is sent as JSON strings. This replaces them with the parsed values.</summary>
    public static void ParseTexts(Arguments args)
    {
        foreach (var sent in args.Object("data").Json.Properties())
            sent.Value = sent.Value is JValue { Value: string text }
                ? ParseSaved(sent.Name, text)
                : throw new BadArgument($"{sent.Name} must be a text.");
    }

    /// <summary>Invalid JSON would make every later load of the game fail.</summary>
    public static JToken ParseSaved(string name, string text)
    {
        try { return Wire.ParseStrictly(text); }
        catch (JsonReaderException) { throw new BadArgument($"{name} isn't JSON."); }
    }

    static Done Save(Call call, string store, Arguments sent)
    {
        var keys = sent.Json.Properties().Select(member => new SaveKey(store, Arguments.TextOf(member.Name, "A key"))).ToList();
        call.Saves.MakeRoom(store, keys.Where(key => !IsComposed(key)).Select(key => key.Name));
        foreach (var key in keys) SaveRules.Save(call, key, sent.Json[key.Name]!);
        return new();
    }

    static JObject LoadMailbox(Call call)
    {
        call.Mailbox.Deliver();
        return call.Mailbox.Describe();
    }

    static JObject DescribeVersions(Call call)
    {
        var versions = new JObject();
        foreach (var (name, version) in call.Saves.SavedVersions())
            versions[name == SaveKey.CoreData.Name ? "UserCoreData" : name] = version;
        return new() { ["ObjectVersions"] = versions };
    }
}
