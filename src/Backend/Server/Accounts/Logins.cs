using System.Security.Cryptography;
using System.Text;
using Backend.Client;

namespace Backend.Server;

/// <summary>Authenticates callers. Secrets and tokens are stored only as hashes, and never logged.</summary>
static class Logins
{
    const int ShortestSecret = 32, LongestSecret = 4096;

    /// <summary>Deletes expired tokens, and all but the newest few: each start of the game adds one.</summary>
    const string ForgetTokens = """
        DELETE FROM tokens WHERE player = @PlayerId AND (expires < @now OR hash NOT IN
            (SELECT hash FROM tokens WHERE player = @PlayerId ORDER BY expires DESC LIMIT 9))
        """;

    /// <summary>A token is accepted for a day longer than announced, so that clocks needn't be exact.</summary>
    static readonly TimeSpan announcedLife = TimeSpan.FromDays(30), honouredLife = TimeSpan.FromDays(31);

    /// <summary>A caller who hasn't been identified yet.</summary>
    public sealed record Stranger(Sql Sql, ServerContent Content, ServerOptions Options, string Address);

    public static LoginResult LogIn(Stranger caller, string appVersion, Arguments args)
    {
        var (sql, now) = (caller.Sql, caller.Options.Clock());
        var login = Login.From(args);
        string? known = sql.Text("SELECT player FROM logins WHERE hash = @Hash", login);
        if (caller.Options.ServesOneDevice && login.Kind == LoginKind.Device.Name()) known ??= NewestPlayerOfKind(sql, login);
        if (known == null && !args.Flag("createAccount")) throw new ApiFailure(ApiErrorCode.AccountNotFound, "No account has this login.");

        var call = new Call(sql, caller.Content, caller.Options, known ?? Secrets.NewId(), now) { AppVersion = appVersion };
        if (known == null) CreateAccount(call, login, caller.Address);
        else Players.Return(call);

        string token = Secrets.New();
        sql.Run(ForgetTokens, new { call.PlayerId, now = now.Stored() });
        sql.Run(
            "INSERT INTO tokens VALUES (@hash, @PlayerId, @expires)",
            new { hash = Secrets.Hash(token), call.PlayerId, expires = (now + honouredLife).Stored() });
        call.Saves.WriteChanges();
        return new(call.PlayerId, known == null, new(token, now + announcedLife, new(call.PlayerId, "player")), Players.Describe(call));
    }

    /// <summary>Finds the token's player, and makes that player's other calls wait for this one.</summary>
    public static string Authenticate(Sql sql, string? token, DateTime now)
    {
        const string Query = "SELECT id FROM players WHERE id = (SELECT player FROM tokens WHERE hash = @hash AND expires >= @now)";
        return sql.Text(Query + sql.Database.RowLock, new { hash = Secrets.Hash(token ?? ""), now = now.Stored() })
            ?? throw new ApiFailure(ApiErrorCode.NotLoggedIn, "Log in first.");
    }

    public static Done Link(Call call, Arguments args)
    {
        var login = Login.From(args);
        bool isOwn = call.Sql.Text("SELECT player FROM logins WHERE hash = @Hash", login) == call.PlayerId;
        if (isOwn || TryAdd(call, login)) return new();
        throw new ApiFailure(ApiErrorCode.AccountAlreadyLinked, "The login is taken, or the account has one of that kind.");
    }

    public static Done Unlink(Call call, Arguments args)
    {
        call.Sql.Run("DELETE FROM logins WHERE player = @PlayerId AND kind = @kind", new { call.PlayerId, kind = KindOf(args) });
        return new();
    }

    public static string? SubjectOf(Call call, LoginKind kind) =>
        call.Sql.Text("SELECT subject FROM logins WHERE player = @PlayerId AND kind = @kind", new { call.PlayerId, kind = kind.Name() });

    static string? NewestPlayerOfKind(Sql sql, Login login) =>
        sql.Text("SELECT id FROM players JOIN logins ON player = id WHERE kind = @Kind ORDER BY created DESC", login);

    static void CreateAccount(Call call, Login login, string address)
    {
        var newAccounts = HourlyLimit.NewAccounts(call, address);
        if (newAccounts.IsReached) throw new ApiFailure(ApiErrorCode.APIClientRequestRateLimitExceeded, "Too many new accounts.");
        newAccounts.Count();
        Players.Create(call);
        if (!TryAdd(call, login)) throw new ApiFailure(ApiErrorCode.ServiceUnavailable, "Another call is making this account.");
    }

    static bool TryAdd(Call call, Login login) => 1 == call.Sql.Run(
        "INSERT INTO logins VALUES (@Hash, @PlayerId, @Kind, @Subject) ON CONFLICT DO NOTHING",
        new { login.Hash, call.PlayerId, login.Kind, login.Subject });

    static string KindOf(Arguments args) => args.Text("kind") is var name && Enum.GetValues<LoginKind>().Any(kind => kind.Name() == name)
        ? name
        : throw new BadArgument("kind must be device, social or apple.");

    sealed record Login(string Kind, string Hash, string? Subject)
    {
        public static Login From(Arguments args)
        {
            var (kind, secret) = (KindOf(args), args.Text("secret", LongestSecret));
            if (secret.Length < ShortestSecret) throw new BadArgument($"secret must have at least {ShortestSecret} characters.");
            return new(kind, Secrets.Hash($"{kind}:{secret}"), args.OptionalText("subjectId"));
        }
    }
}

static class Secrets
{
    /// <summary>A token or a ticket.</summary>
    public static string New() => RandomNumberGenerator.GetHexString(64, lowercase: true);

    /// <summary>An id for a player, an item instance or a letter.</summary>
    public static string NewId() => RandomNumberGenerator.GetHexString(24);

    public static string Hash(string secret) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(secret)));
}
