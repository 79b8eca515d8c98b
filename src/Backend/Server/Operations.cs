using Backend.Client;
using Backend.Transport;
using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <returns>The result: a record from the client library, or JSON in the same format.</returns>
delegate object Operation(Call call, Arguments args);

/// <summary>All operations that a logged-in player can call.</summary>
static class Operations
{
    static readonly Dictionary<string, Operation> byName = new()
    {
        ["Link"] = Logins.Link,
        ["Unlink"] = Logins.Unlink,
        ["GetAccount"] = (call, _) => Players.Describe(call),
        ["SetDisplayName"] = Players.SetDisplayName,
        ["SetContactEmail"] = (_, _) => new Done(),             // nothing is ever sent, so nothing is kept
        ["RegisterPush"] = (_, _) => new Done(),
        ["GetStatistics"] = Players.GetStatistics,

        ["GetTime"] = (call, _) => new TimeResult(call.RealNow),
        ["GetTitleData"] = GetTitleData,
        ["GetRemoteConfig"] = (call, _) => new TextsResult(call.Content.RemoteConfig.Texts),
        ["GetCatalog"] = (call, _) => new JObject { ["Catalog"] = new JRaw(call.Content.Catalogue.Served.Json) },
        ["GetContentUrl"] = PlayerFiles.GetContentUrl,

        ["GetObjects"] = SaveOperations.GetObjects,
        ["SetObjects"] = SaveOperations.SetObjects,
        ["GetPlayerData"] = SaveOperations.GetPlayerData,
        ["SetPlayerData"] = SaveOperations.SetPlayerData,
        ["ListFiles"] = PlayerFiles.List,
        ["StartUploads"] = PlayerFiles.StartUploads,
        ["FinishUploads"] = PlayerFiles.FinishUploads,
        ["AbortUploads"] = PlayerFiles.AbortUploads,

        ["GetInventory"] = (call, _) => call.Inventory.Describe(),
        ["ConsumeItem"] = ConsumeItem,
        ["AddCurrency"] = AddCurrency,

        ["GetFriends"] = (call, _) => new FriendsResult(call.Friends.Describe()),
        ["AddFriend"] = (call, args) => call.Friends.Add(args.Text("friendCode")),

        ["RunFunction"] = CloudFunctions.Run,
        ["WriteEvents"] = Telemetry.WriteEvents,
    };

    public static Operation? Find(string name) => byName.GetValueOrDefault(name);

    static TextsResult GetTitleData(Call call, Arguments args)
    {
        var known = args.Texts("keys").Distinct().Where(call.Content.TitleData.ContainsKey);
        return new(known.ToDictionary(key => key, key => call.Content.TitleData[key].Json));
    }

    static Done ConsumeItem(Call call, Arguments args)
    {
        if (Requests.Recall(call, nameof(ConsumeItem)) != null) return new();
        call.Inventory.Consume(args.Text("itemInstanceId"), args.Number("count"));
        Requests.Remember(call, nameof(ConsumeItem), Parts.None);
        return new();
    }

    static Done AddCurrency(Call call, Arguments args)
    {
        if (!call.IsDeveloper) throw new BadArgument("Only developers may add currency.");
        string code = args.Text("currencyCode");
        if (!Currency.IsKnown(code)) throw new BadArgument($"There is no currency {code}.");
        try { call.Inventory.Grant(code, args.Number("amount")); }
        catch (OverflowException) { throw new BadArgument("No balance holds so much."); }
        return new();
    }
}

/// <summary>The latest events of all players, for whoever runs the server.</summary>
static class Telemetry
{
    const int Kept = 10_000, MostInOneCall = 200, LongestPayload = 16 * 1024;

    public static Done WriteEvents(Call call, Arguments args)
    {
        var events = args.Objects("events");
        if (events.Count > MostInOneCall) throw new BadArgument($"One call takes at most {MostInOneCall} events.");
        foreach (var one in events)
        {
            string payload = one.Json["Payload"]?.ToText() ?? "null";
            if (payload.Length > LongestPayload) throw new BadArgument($"An event holds at most {LongestPayload} characters.");
            Write(call, $"{one.Text("EventNamespace")}.{one.Text("Name")}", payload);
        }
        return new();
    }

    public static void Write(Call call, string name, string payload = "null")
    {
        call.Sql.Run(
            "INSERT INTO events (player, made, name, payload) VALUES (@PlayerId, @made, @name, @payload)",
            new { call.PlayerId, made = call.RealNow.Stored(), name, payload });
        call.Sql.Run($"DELETE FROM events WHERE id <= (SELECT MAX(id) FROM events) - {Kept}");
    }
}
