using System.Text;
using Backend.Client;
using Backend.Transport;

namespace Backend.Server;

/// <summary>Files and downloads, transferred through addresses that contain a short-lived ticket.</summary>
static class PlayerFiles
{
    const string Download = "download", Upload = "upload", ContentDownload = "content";
    const string OfUpload = $"player = @PlayerId AND purpose = '{Upload}' AND name = @name";

    static readonly TimeSpan ticketLife = TimeSpan.FromMinutes(5);

    public static FileAddress GetContentUrl(Call call, Arguments args)
    {
        string key = args.Text("key");
        if (!call.Content.Downloads.ContainsKey(key)) throw new BadArgument($"There is no download {key}.");
        ForgetExpired(call);
        return Issue(call, ContentDownload, key);
    }

    public static FilesResult List(Call call, Arguments args)
    {
        ForgetExpired(call);
        return new(call.Saves.Names(SaveKey.Files).ConvertAll(name => Issue(call, Download, name)));
    }

    public static FilesResult StartUploads(Call call, Arguments args)
    {
        var names = FileNames(call, args);
        var open = call.Sql.Rows<string>(
            $"SELECT name FROM tickets WHERE player = @PlayerId AND purpose = '{Upload}'", new { call.PlayerId });
        if (names.Find(open.Contains) is { } pending)
            throw new ApiFailure(ApiErrorCode.EntityFileOperationPending, $"An upload of {pending} is still open.");
        call.Saves.MakeRoom(SaveKey.Files, names.Concat(open));
        return new(names.ConvertAll(name => Issue(call, Upload, name)));
    }

    public static Done FinishUploads(Call call, Arguments args)
    {
        const string Move = $"""
            INSERT INTO objects SELECT player, '{SaveKey.Files}', name, body, 0, 0 FROM tickets WHERE {OfUpload} AND body IS NOT NULL
            ON CONFLICT (player, store, name) DO UPDATE SET json = excluded.json
            """;
        foreach (string name in FileNames(call, args))
            if (call.Sql.Run(Move, new { call.PlayerId, name }) == 0) throw new BadArgument($"Nothing was uploaded as {name}.");
        return AbortUploads(call, args);
    }

    public static Done AbortUploads(Call call, Arguments args)
    {
        foreach (string name in FileNames(call, args)) call.Sql.Run($"DELETE FROM tickets WHERE {OfUpload}", new { call.PlayerId, name });
        return new();
    }

    /// <summary>Converts an uploaded file to the form in which it is stored.</summary>
    public static string Parse(byte[] file)
    {
        var tooLarge = new BadArgument("The file is too large.");
        if (file.Length > SavedObjects.MostBytes) throw tooLarge;
        string json = SaveOperations.ParseSaved("The file", Encoding.UTF8.GetString(file)).ToText();
        return Encoding.UTF8.GetByteCount(json) <= SavedObjects.MostBytes ? json : throw tooLarge;      // numbers may grow when written
    }

    public static Ticket? Find(Sql sql, string ticket, DateTime now) => sql.Row<Ticket>(
        "SELECT hash, player, purpose, name FROM tickets WHERE hash = @hash AND expires >= @now",
        new { hash = Secrets.Hash(ticket), now = now.Stored() });

    public static FileAnswer Serve(Sql sql, ServerContent content, Ticket ticket, string method, string json)
    {
        switch (method, ticket.Purpose)
        {
            case ("GET", Download):
                var file = new SavedObjects(sql, ticket.Player).Open(new(SaveKey.Files, ticket.Name));
                return new(200, Encoding.UTF8.GetBytes(file.StoredText));
            case ("GET", ContentDownload) when content.Downloads.TryGetValue(ticket.Name, out byte[]? download):
                return new(200, download);
            case ("PUT", Upload):
                return new(sql.Run("UPDATE tickets SET body = @json WHERE hash = @Hash", new { json, ticket.Hash }) == 1 ? 201 : 404, []);
            default:
                return new(404, []);
        }
    }

    static List<string> FileNames(Call call, Arguments args)
    {
        ForgetExpired(call);
        return [.. args.Texts("fileNames").Distinct()];
    }

    static void ForgetExpired(Call call) =>
        call.Sql.Run("DELETE FROM tickets WHERE player = @PlayerId AND expires < @now", new { call.PlayerId, now = call.RealNow.Stored() });

    static FileAddress Issue(Call call, string purpose, string name)
    {
        string ticket = Secrets.New();
        call.Sql.Run(
            "INSERT INTO tickets VALUES (@hash, @PlayerId, @purpose, @name, @expires, NULL)",
            new { hash = Secrets.Hash(ticket), call.PlayerId, purpose, name, expires = (call.RealNow + ticketLife).Stored() });
        return new(name, $"files/{ticket}");
    }

    public readonly record struct Ticket(string Hash, string Player, string Purpose, string Name);
}
