using System.Text;
using Backend.Client;
using Backend.Transport;

namespace Backend.Server;

/// <summary>Files and downloads. They travel to and from addresses that hold a short-lived ticket.</summary>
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
        foreach (string name in FileNames(call, args))
        {
            string body = call.Sql.Text($"SELECT body FROM tickets WHERE {OfUpload}", new { call.PlayerId, name })
                ?? throw new BadArgument($"Nothing was uploaded as {name}.");
            call.Saves.Open(new(SaveKey.Files, name)).Replace(Wire.Parse(body));
        }
        return AbortUploads(call, args);
    }

    public static Done AbortUploads(Call call, Arguments args)
    {
        foreach (string name in FileNames(call, args)) call.Sql.Run($"DELETE FROM tickets WHERE {OfUpload}", new { call.PlayerId, name });
        return new();
    }

    public static FileAnswer Serve(Sql sql, ServerContent content, DateTime now, string method, string ticket, byte[] body)
    {
        const string Query = "SELECT player, purpose, name FROM tickets WHERE hash = @hash AND expires >= @now";
        string hash = Secrets.Hash(ticket);
        var (player, purpose, name) = sql.Row<(string, string, string)>(Query, new { hash, now = now.Stored() }) ?? default;
        switch (method, purpose)
        {
            case ("GET", Download):
                return new(200, Encoding.UTF8.GetBytes(new SavedObjects(sql, player).Open(new(SaveKey.Files, name)).Value.ToText()));
            case ("GET", ContentDownload) when content.Downloads.TryGetValue(name, out byte[]? download):
                return new(200, download);
            case ("PUT", Upload):
                if (body.Length > SavedObjects.MostBytes) throw new BadArgument($"{name} is too large.");
                string json = SaveOperations.ParseSaved(name, Encoding.UTF8.GetString(body)).ToText();
                sql.Run("UPDATE tickets SET body = @json WHERE hash = @hash", new { json, hash });
                return new(201, []);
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
}
