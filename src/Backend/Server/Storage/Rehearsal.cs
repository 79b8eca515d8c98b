using Backend.Client;
using Backend.Transport;

namespace Backend.Server;

/// <summary>Does what every start of the game does, but on a copy of a device's database, and fails if that would.</summary>
public static class Rehearsal
{
    /// <exception cref="Exception">Stored data can't be read.</exception>
    public static void Start(Database copy, ServerContent content, ServerOptions options) => copy.InTransaction(sql =>
    {
        var kinds = Enum.GetValues<LoginKind>().Select(kind => kind.Name());
        if (sql.Rows<string>("SELECT kind FROM logins").Except(kinds).FirstOrDefault() is { } unknown)
            throw new InvalidDataException($"There is no kind of login called {unknown}.");
        foreach (string player in sql.Rows<string>("SELECT id FROM players"))
        {
            var call = new Call(sql, content, options, player, options.Clock());
            Players.Return(call);
            Players.Describe(call);
            if (call.Core.SaveVersion == 0) throw new InvalidDataException("A player's core data are missing.");
            Wire.Parse(SaveOperations.GetObjects(call, new([])).ToText());
            foreach (string json in SaveOperations.GetPlayerData(call, new([])).Data.Values) Wire.Parse(json);
            call.Inventory.Describe();
            call.Friends.Describe();
        }
        return true;
    });
}
