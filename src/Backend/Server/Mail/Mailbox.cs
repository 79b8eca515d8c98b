using Backend.Transport;
using Newtonsoft.Json.Linq;

namespace Backend.Server;

enum MailType
{
    Gift = 1,
    Message = 2,
    Reward = 3,
    Request = 4,
}

/// <summary>A player's own letters, and which of the letters to everybody they have cleared.</summary>
sealed class Mailbox(Call call)
{
    const string ClearedClaim = "cleared:", DeliveryClaim = "neighbours' mail";

    /// <param name="Data">A JSON object as a string; for a reward, its type, id and amount.</param>
    public sealed record Letter(string Id, MailType Type, string? Sender, string Data, DateTime Arrives, DateTime Expires);

    /// <summary>
    /// Letters that have arrived and haven't expired, oldest first. Gifts and requests count only if the sender is still a friend. Expired
    /// ones stay stored until their sender writes again: the clock may be ahead.
    /// </summary>
    public List<Letter> Letters()
    {
        const string Query = """
            SELECT id, type, sender, data, arrives, expires FROM mail
            WHERE player = @PlayerId AND arrives <= @now AND expires > @now ORDER BY arrives, type, id
            """;
        var rows = call.Sql.Rows<(string Id, long Type, string? Sender, string Data, long Arrives, long Expires)>(
            Query, new { call.PlayerId, now = call.Now.Stored() });
        return rows
            .Where(row => row.Sender == null || call.Friends.Contains(row.Sender))
            .Select(row => new Letter(row.Id, (MailType)row.Type, row.Sender, row.Data, row.Arrives.AsTime(), row.Expires.AsTime()))
            .ToList();
    }

    public Letter? Find(MailType type, string sender) => Letters().Find(letter => letter.Type == type && letter.Sender == sender);

    public void Delete(Letter letter) => call.Sql.Run("DELETE FROM mail WHERE id = @Id", new { letter.Id });

    /// <returns>False when it was cleared before.</returns>
    public bool TryClearGlobal(string guid) => call.Claims.TryMake(ClearedClaim + guid);

    /// <summary>Sends a gift or a request, replacing an earlier one of its kind from this sender to this receiver.</summary>
    public void Send(MailType type, string sender, string receiver, TimeSpan delay = default)
    {
        var arrival = call.Now + delay;
        var end = arrival.AddSeconds(call.Settings.LivesSettings.GiftLifeNotificationLiveSeconds);
        var letter = new { id = Secrets.NewId(), receiver, type = (int)type, sender, arrives = arrival.Stored(), expires = end.Stored() };
        call.Sql.Run("DELETE FROM mail WHERE player = @receiver AND type = @type AND sender = @sender", letter);
        call.Sql.Run("INSERT INTO mail VALUES (@id, @receiver, @type, @sender, '{}', @arrives, @expires)", letter);
    }

    /// <summary>On the first look each day, one neighbour sends a life and the next asks for one.</summary>
    public void Deliver()
    {
        var neighbours = call.Friends.Neighbours;
        if (neighbours.Count == 0 || (call.Claims.Find(DeliveryClaim) is var last && last?.Made.Date >= call.Now.Date)) return;

        long turn = call.Claims.AmountOf(DeliveryClaim);
        Send(MailType.Gift, neighbours[(int)(turn % neighbours.Count)].Id, call.PlayerId);
        Send(MailType.Request, neighbours[(int)((turn + 1) % neighbours.Count)].Id, call.PlayerId);
        call.Claims.Add(DeliveryClaim);
    }

    public JObject Describe() => new()
    {
        ["notifications"] = new JArray(Letters().Select(Describe)),
        ["clearedGlobalNotifications"] = new JArray(call.Claims.After(ClearedClaim)),
        ["migrationData"] = call.Saves.Open(SaveKey.MigrationData).Json is { Count: > 0 } compensation ? compensation.DeepClone() : null,
    };

    static JObject Describe(Letter letter)
    {
        var data = (JObject)Wire.Parse(letter.Data);
        data["MailId"] = letter.Id;
        if (letter.Sender != null) data["GifterId"] = letter.Sender;
        return new()
        {
            ["GUID"] = "",
            ["Type"] = (int)letter.Type,
            ["Received"] = letter.Arrives.ToIso(),
            ["Expires"] = letter.Expires.ToIso(),
            ["Data"] = data,
        };
    }
}
