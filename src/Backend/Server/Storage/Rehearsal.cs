using Backend.Client;
using Backend.Transport;
using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <summary>Does on a copy of one device's database what every start of the game does, and fails where that would.</summary>
public static class Rehearsal
{
    /// <exception cref="Exception">Something that is stored can't be read.</exception>
    public static void Start(Database copy, ServerContent content, ServerOptions options) => copy.InTransaction(sql =>
    {
        if (sql.Number("SELECT COUNT(*) FROM players") == 0) return true;
        var login = new JObject { ["kind"] = LoginKind.Device.Name(), ["secret"] = Secrets.New(), ["createAccount"] = false };
        string player = Logins.LogIn(new(sql, content, options, ""), "", new(login)).PlayerId;
        var call = new Call(sql, content, options, player, options.Clock());
        if (call.Core.SaveVersion == 0) throw new InvalidDataException("The player's core data are missing.");
        Wire.Parse(SaveOperations.GetObjects(call, new([])).ToText());
        foreach (string json in SaveOperations.GetPlayerData(call, new([])).Data.Values) Wire.Parse(json);
        call.Inventory.Describe();
        call.Friends.Describe();
        return true;
    });
}
