using System.Collections.Concurrent;
using Backend.Client;
using Backend.Transport;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <summary>
/// Keeps accounts, saves, currencies and mail. Each call is one transaction, committed before it is answered. Calls are thread-safe and
/// never throw: every failure becomes an error answer.
/// </summary>
public sealed class GameServer(Database database, ServerContent content, ServerOptions options) : IDisposable
{
    /// <summary>In characters.</summary>
    public const int LongestRequest = 2 * 1024 * 1024;

    /// <summary>In characters. Anybody may send a login.</summary>
    const int LongestLogin = 32 * 1024;

    /// <summary>Logins are counted by their address, the others by player.</summary>
    readonly MinuteLimit calls = new(600), logins = new(60), warnings = new(20);

    /// <summary>Caches players by token. It is cleared now and then, and fills up again.</summary>
    readonly ConcurrentDictionary<string, string> callers = new();

    /// <summary>A change affects only calls that begin after it.</summary>
    public ServerOptions Options { get; set; } = options;

    /// <inheritdoc cref="Options"/>
    public ServerContent Content { get; set; } = content;

    /// <param name="body"><c>{"requestId", "appVersion", "args"}</c></param>
    /// <param name="address">Where the call comes from, for the limit on new accounts.</param>
    public ServerAnswer Handle(string operation, string? token, string body, string address = "")
    {
        try
        {
            if (operation != "Login")
            {
                Admit(token);
                return RunForPlayer(operation, token!, Read(body));
            }
            var request = Read(body, LongestLogin);
            if (Options.LimitsRates) logins.Count(address, Options.Clock());
            return Transact(sql =>
            {
                var login = Logins.LogIn(new(sql, Content, Options, address), request.Text("appVersion"), request.Object("args"));
                Note(login.EntityToken.Token, login.PlayerId);
                return login;
            });
        }
        catch (Refusal refusal)
        {
            return new(200, Wire.Answer(Wire.ToJson(new FunctionResult(null, new(refusal.Reason.ToString(), refusal.Message)))));
        }
        catch (Exception failure)
        {
            return new(ErrorOf(failure, operation));
        }
    }

    /// <summary>
    /// Identifies the caller, whose calls take turns: by the token's player or, until that is known, by the token itself. The prefix keeps
    /// anybody from taking a player's turn by sending that player's id as a token.
    /// </summary>
    public string CallerOf(string token) => callers.GetValueOrDefault(token) ?? $"token {token}";

    /// <summary>Whether this is a player's token. Also true if that can't be checked now.</summary>
    public bool Knows(string? token)
    {
        if (token == null || callers.ContainsKey(token)) return token != null;
        try { Note(token, database.InTransaction(sql => Logins.Authenticate(sql, token, Options.Clock()))); }
        catch (ApiFailure) { return false; }
        catch (Exception) { return true; }
        return true;
    }

    /// <summary>The player who was given a file's ticket; empty if there is none, or if that can't be checked now.</summary>
    public string OwnerOf(string ticket)
    {
        try { return database.InTransaction(sql => PlayerFiles.Find(sql, ticket, Options.Clock())?.Player ?? ""); }
        catch (Exception) { return ""; }
    }

    /// <summary>Serves a file's address: GET downloads it, PUT uploads it. The ticket is all the authorisation needed.</summary>
    public FileAnswer HandleFile(string method, string ticket, byte[] body)
    {
        try
        {
            var now = Options.Clock();
            if (database.InTransaction(sql => PlayerFiles.Find(sql, ticket, now)) is not { } known) return new(404, []);
            if (Options.LimitsRates) calls.Count(known.Player, now);
            string json = method == "PUT" ? PlayerFiles.Parse(body) : "";       // between transactions, so that nobody waits
            return database.InTransaction(sql => PlayerFiles.Serve(sql, Content, known, method, json));
        }
        catch (Exception failure) { return new(ErrorOf(failure, "A file").HttpCode, []); }
    }

    /// <summary>Closes the database.</summary>
    public void Dispose() => database.Dispose();

    static Arguments Read(string body, int longest = LongestRequest)
    {
        if (body.Length > longest) throw new BadArgument("The request is too long.");
        try { return new(Wire.ParseStrictly(body) as JObject ?? throw new BadArgument("The request must be a JSON object.")); }
        catch (JsonReaderException) { throw new BadArgument("The request isn't JSON."); }
    }

    ServerAnswer RunForPlayer(string operation, string token, Arguments request)
    {
        var run = Operations.Find(operation) ?? throw new BadArgument("There is no such operation.");
        var (options, content, args) = (Options, Content, request.Object("args"));
        if (operation == nameof(SaveOperations.SetPlayerData)) SaveOperations.ParseTexts(args);     // the transaction makes others wait
        return Transact(sql =>
        {
            var now = options.Clock();
            string player = Logins.Authenticate(sql, token, now);
            var call = new Call(sql, content, options, player, now)
            {
                RequestId = request.Text("requestId", longest: 64),
                AppVersion = request.Text("appVersion"),
                MayWarn = () => !options.LimitsRates || warnings.TryCount(player, now),
            };
            object result = run(call, args);
            call.Saves.WriteChanges();
            return result;
        });
    }

    /// <summary>Reading a long request keeps the server busy, so it is done only for known players, and not too often.</summary>
    void Admit(string? token)
    {
        var now = Options.Clock();
        string player = callers.GetValueOrDefault(token ?? "") ?? database.InTransaction(sql => Logins.Authenticate(sql, token, now));
        Note(token!, player);
        if (Options.LimitsRates) calls.Count(player, now);
    }

    void Note(string token, string player)
    {
        const int MostKept = 10_000;
        if (callers.TryAdd(token, player) && callers.Count > MostKept) callers.Clear();
    }

    ServerAnswer Transact(Func<Sql, object> work)
    {
        object answer = database.InTransaction<object>(sql =>
        {
            try
            {
                object result = work(sql);
                return result as JObject ?? Wire.ToJson(result);
            }
            catch (ApiFailure failure) when (failure.KeepsChanges)
            {
                return new ApiError(failure.Code, failure.Message);
            }
        });
        // Outside the transaction, so that nobody waits while a long answer is written out.
        return answer is ApiError error ? new(error) : new(200, Wire.Answer((JObject)answer));
    }

    ApiError ErrorOf(Exception failure, string operation)
    {
        if (failure is ApiFailure told) return new(told.Code, told.Message);
        if (failure is BadArgument) return new(ApiErrorCode.InvalidRequest, failure.Message);
        if (database.IsBusy(failure)) return new(ApiErrorCode.ServiceUnavailable, "The database is busy or out of reach.");
        Options.LogError($"{operation} failed: {failure}");
        if (Options.ServesOneDevice && database.IsDiskFault(failure)) return new(ApiErrorCode.StorageOutOfReach, failure.Message);
        return new(ApiErrorCode.InternalServerError, "The server failed. Its log says why.");
    }
}

/// <param name="Json"><c>{"result"}</c> or <c>{"error"}</c></param>
public readonly record struct ServerAnswer(int HttpCode, string Json)
{
    public ServerAnswer(ApiError error) : this(error.HttpCode, Wire.Answer(error)) { }
}

public readonly record struct FileAnswer(int HttpCode, byte[] Body);
