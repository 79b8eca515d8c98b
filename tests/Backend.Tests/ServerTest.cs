namespace Backend.Tests;

/// <summary>Starts each test with an empty server on the game's own content, with a small story, on a Monday at noon.</summary>
public abstract class ServerTest : IDisposable
{
    protected const string Stapler = "booster_stapler", Hearts = "infinite_lives_30_min";

    const string Story = """
        {
          "tasks": {
            "0-0": { "story": "Main", "chapter": 0, "place": 0, "cost": 0, "pays": { "RP": 20 } },
            "0-1": { "story": "Main", "chapter": 0, "place": 1, "cost": 2, "pays": { "CN": 40 } },
            "1-0": { "story": "Main", "chapter": 1, "place": 0, "cost": 1, "pays": { "CN": 20 } },
            "2-0": { "story": "Main", "chapter": 2, "place": 0, "cost": 3, "pays": { "CN": 60 } },
            "box": { "story": "CustomisationNarrative", "chapter": 0, "place": 0, "cost": 1, "pays": { "booster_stapler": 1 } }
          },
          "chapters": { "0": { "story": "Main", "chapter": 0, "pays": { "GM": 10 } } },
          "verdicts": {
            "first": { "story": "Main", "chapter": 0, "pays": { "CN": 100 } },
            "last": { "story": "Main", "chapter": 2, "pays": { "CN": 100 } }
          },
          "rewardKeys": {
            "GRw_near": { "story": "Main", "chapter": 0, "pays": { "CN": 100 } },
            "GRw_far": { "story": "Main", "chapter": 2, "pays": { "GM": 9 } }
          },
          "levels": { "30": { "difficulty": 2, "pays": { "CN": 100 } } }
        }
        """;

    static readonly Lazy<ServerContent> content = new(() => ServerContent.Load(ContentFolder)
        .With(ServerContent.StoryFile, story => ((JObject)story).ReplaceAll(JObject.Parse(Story).Properties())));

    readonly TestDatabase place = new();

    protected ServerTest()
    {
        Database = place.OpenAlone();
        var options = ServerOptions.Embedded with { Clock = () => Now, LogError = Errors.Add, LogWarning = Warnings.Add };
        Server = new(Database, Content, options);
    }

    internal static ServerContent Content => content.Value;

    internal static int LastLevel => Content.Settings.MaxMatch3Level;

    internal static string ContentFolder
    {
        get
        {
            string at = AppContext.BaseDirectory;
            while (!File.Exists(Path.Combine(at, "Veyra.slnx"))) at = Path.GetDirectoryName(at)!;
            return Path.Combine(at, "content");
        }
    }

    protected DateTime Now { get; set; } = new(2026, 1, 5, 12, 0, 0, DateTimeKind.Utc);
    protected Database Database { get; }
    protected GameServer Server { get; }
    protected List<string> Warnings { get; } = [];

    /// <summary>A test fails if it leaves any here.</summary>
    protected List<string> Errors { get; } = [];

    protected ITransport Transport => new EmbeddedTransport(Server, work => work());

    public void Dispose()
    {
        Server.Dispose();
        place.Dispose();
        GC.SuppressFinalize(this);
        Assert.Empty(Errors);
    }

    protected Player NewPlayer() => new(Transport);

    /// <summary>A player who has got this far, with additional core data.</summary>
    protected Player PlayerAt(int level, int chapter = 0, object? core = null)
    {
        var player = NewPlayer();
        SetCore(player, new { Match3Level = level });
        if (core != null) SetCore(player, core);
        player.SaveData("Narrative", new { StoryChapter = chapter });
        return player;
    }

    protected void SetCore(Player player, object members)
    {
        var core = player.Core;
        core.Merge(JObject.FromObject(members));
        AsDeveloper(() => player.Save("CoreData", core));
    }

    protected void Give(Player player, string code, int amount) =>
        AsDeveloper(() => Assert.Null(player.Api.AddCurrencyAsync(code, amount).Result.Error));

    protected void AsDeveloper(Action act)
    {
        Server.Options = Server.Options with { EverybodyIsDeveloper = true };
        act();
        Server.Options = Server.Options with { EverybodyIsDeveloper = false };
    }

    protected void Edit(string file, Action<JToken> edit) => Server.Content = Server.Content.With(file, edit);

    protected void Configure(string key, JToken value) => Edit(ServerContent.RemoteConfigFile, config => config[key] = value);

    protected long Count(string rows) => Database.InTransaction(sql => sql.Number($"SELECT COUNT(*) FROM {rows}"));

    protected static string[] KeysOf(JObject answer) => [.. answer.Properties().Select(member => member.Name)];
}

/// <summary>Acts as a game would, through the client library.</summary>
public sealed class Player
{
    public Player(ITransport transport, string? secret = null)
    {
        (Line, Secret) = (new(transport), secret ?? $"Standalone-{Guid.NewGuid():N}");
        Api = new(new(Line, "2.6.1"));
        Login = ResultOf(Api.LoginAsync(LoginKind.Device, Secret, createAccount: true));
        Data = new(Api.Settings, Login.AuthenticationContext);
    }

    public UnreliableTransport Line { get; }
    public string Secret { get; }
    public LoginResult Login { get; }
    public ClientAPI Api { get; }
    public DataAPI Data { get; }
    public string Id => Login.PlayerId;

    public InventoryResult Inventory => ResultOf(Api.GetInventoryAsync());
    public int Coins => Inventory.VirtualCurrency!["CN"];
    public int Credits => Inventory.VirtualCurrency!["GM"];
    public int Stars => Inventory.VirtualCurrency!["ST"];
    public JObject Core => Load("CoreData");
    public JArray Mail => (JArray)LoadData("Notifications.json")["notifications"]!;

    public static T ResultOf<T>(Task<ApiAnswer<T>> call)
        where T : class
    {
        Assert.Null(call.Result.Error);
        return call.Result.Result!;
    }

    public static ApiErrorCode? ErrorOf<T>(Task<ApiAnswer<T>> call)
        where T : class => call.Result.Error?.Code;

    public ItemInstance? Item(string id) => Inventory.Inventory!.SingleOrDefault(item => item.ItemId == id);

    public int CountOf(string id) => Item(id) is { } item ? item.RemainingUses ?? 1 : 0;

    public JObject Load(string key) => (JObject)ResultOf(Data.GetObjectsAsync()).Objects[key];

    public JObject LoadData(string key) => (JObject)Wire.Parse(ResultOf(Api.GetPlayerDataAsync(key)).Data[key]);

    public void Save(string key, object value) =>
        ResultOf(Data.SetObjectsAsync(new Dictionary<string, JToken> { [key] = JToken.FromObject(value) }));

    public void SaveData(string key, object value) =>
        ResultOf(Api.SetPlayerDataAsync(new Dictionary<string, string> { [key] = JToken.FromObject(value).ToText() }));

    public Task<ApiAnswer<FunctionResult>> Call(string function, object? args = null) =>
        Api.RunFunctionAsync(new(function, JObject.FromObject(args ?? new { })));

    public JObject Run(string function, object? args = null)
    {
        var result = ResultOf(Call(function, args));
        Assert.Null(result.Error);
        return (JObject)result.ReturnValue!;
    }

    /// <summary>Why the function refused; null when it didn't.</summary>
    public string? Refusal(string function, object? args = null) => ResultOf(Call(function, args)).Error?.Message;

    /// <summary>Loses the answer once, and retries the call.</summary>
    public JObject RunWithRetry(string function, object? args = null)
    {
        Line.LoseAnswer(function);
        Assert.Throws<HttpRequestException>(() => Call(function, args).GetAwaiter().GetResult());
        return Run(function, args);
    }

    public JObject Buy(string productId) => Run("RedeemReceipt", new { productId, receipt = $"pretend:{Guid.NewGuid():N}" });

    /// <summary>What a game sends for a won level, story or endless, with these changes.</summary>
    public JObject WinOf(int level, object? changes = null)
    {
        int sent = level ^ Id.Aggregate(23, (hash, unit) => unchecked(hash * 31 + unit));
        var args = JObject.FromObject(new
        {
            Level = sent, EndlessLevel = sent, CoinsEarned = 50, CascadeEventGivenPoints = 0, AttemptsRemaining = 4, AddLife = false,
            LivesData = new { extraLives = 0, rechargeTimes = Array.Empty<long>() }, Streak = 0,
        });
        args.Merge(JObject.FromObject(changes ?? new { }));
        return args;
    }

    public JObject WinNext(object? changes = null) => Run("CompleteMatch3Level", WinOf((int)Core["Match3Level"]!, changes));

    public JObject WinEndless() => Run("CompleteEndlessLevel", WinOf((int)Core["ELevel"]!));

    public void Befriend(Player other) => ResultOf(Api.AddFriendAsync(other.Login.Account.FriendCode));
}
