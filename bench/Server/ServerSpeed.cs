using System.Diagnostics;
using Backend.Client;
using Backend.Server;
using Backend.Transport;
using Microsoft.Data.Sqlite;
using Newtonsoft.Json.Linq;
using Veyra.Server;

namespace Bench;

/// <summary>What a won level costs the embedded server, and how many calls a hosted one can answer.</summary>
static class ServerSpeed
{
    const int Accounts = 200, CallsOfEach = 200, CallsAtOnce = 32;

    [Measurement("embedded", "completing a level, compared with a bare SQLite transaction, and its cost to the main thread", "[FOLDER]")]
    static void Embedded(string[] arguments)
    {
        // The folder's disk decides the figures: a transaction mostly waits for it.
        var folder = Directory.CreateDirectory(Path.Combine(arguments.FirstOrDefault() ?? Path.GetTempPath(), $"bench-{Guid.NewGuid():N}"));
        try
        {
            CompareWithBareTransaction(folder.FullName);
            MeasureMainThread(folder.FullName);
        }
        finally
        {
            ServerConnection.Close();
            folder.Delete(recursive: true);
        }
    }

    [Measurement("hosted", "calls per second to a server in its own process, with nine loads for each save", "[CONNECTION-STRING]")]
    static void Hosted(string[] arguments) => WithServer(arguments, games =>
    {
        Play(games, CallsOfEach / 2);                           // warm-up, until the code is fully optimised
        var watch = Stopwatch.StartNew();
        double[] times = Play(games, CallsOfEach);
        double rate = times.Length / watch.Elapsed.TotalSeconds;
        Console.WriteLine($"{Accounts} accounts, {CallsAtOnce} calls at once: {rate:F0} calls a second (1000 wanted); {Describe(times)}");
    });

    [Measurement("greedy", "how long others wait while one player uploads and downloads large files", "[CONNECTION-STRING]")]
    static void Greedy(string[] arguments) => WithServer(arguments, games =>
    {
        const int FilesAtOnce = 40, Files = 150;                // within the limit per minute
        Play(games, CallsOfEach / 2);
        var (player, others) = (games[0], games[1..]);
        var data = new DataAPI(player.Settings, player.Context);
        using var http = player.Settings.CreateHttpClient();
        string large = $"[{string.Join(',', Enumerable.Repeat(0, 125_000))}]";
        string[] names = [.. Enumerable.Range(0, FilesAtOnce).Select(number => $"{number}")];

        var uploads = data.StartUploadsAsync(names).Result.Result!.Files;
        Compare("Uploads", file => http.PutAsync(uploads[file % FilesAtOnce].Url, new StringContent(large)));
        data.FinishUploadsAsync(names).Wait();
        var downloads = data.ListFilesAsync().Result.Result!.Files;
        Compare("Downloads", file => http.GetAsync(downloads[file % FilesAtOnce].Url));

        void Compare(string what, Func<int, Task<HttpResponseMessage>> send)
        {
            var turns = new ParallelOptions { MaxDegreeOfParallelism = FilesAtOnce };
            var load = Parallel.ForAsync(0, Files, turns, async (file, _) => (await send(file)).Dispose());
            var (times, failures) = (new List<double>(), 0);
            for (; !load.IsCompleted; Thread.Sleep(5))
                times.Add(Time(() => failures += others[times.Count % others.Count].GetInventoryAsync().Result.Error == null ? 0 : 1));
            load.Wait();
            Console.WriteLine($"{what}: of {times.Count} calls by others {failures} failed; {Describe([.. times])}");
        }
    });

    static void WithServer(string[] arguments, Action<List<ClientAPI>> use)
    {
        var folder = Directory.CreateTempSubdirectory("bench-");
        var options = Hosting.HostOptions.Read(
            ["--content", Stage.Content, "--database", arguments.FirstOrDefault() ?? Path.Combine(folder.FullName, "server.db")]);
        var players = MakeAccounts(options);
        string program = Path.Combine(AppContext.BaseDirectory, "Server.dll");
        string[] command = [program, "--content", options.Content, "--database", options.Database, "--listen", "http://127.0.0.1:0"];
        using var process = Process.Start(new ProcessStartInfo("dotnet", command) { RedirectStandardOutput = true })!;
        try
        {
            using var transport = new HttpTransport(process.StandardOutput.ReadLine()!.Split(' ')[^1]);
            use(players.ConvertAll(player => new ClientAPI(new(transport, "1"), player)));
        }
        finally
        {
            process.Kill();
            process.WaitForExit();
            folder.Delete(recursive: true);
        }
    }

    static string Describe(double[] times) =>
        $"median {Median(times):F2} ms, one in a hundred above {times.Order().ElementAt(times.Length * 99 / 100):F2} ms";

    /// <summary>All of the server's work, from request text to response text, with all events running and an inventory.</summary>
    static void CompareWithBareTransaction(string folder)
    {
        const int Wins = 3000;
        var content = ServerContent.Load(Stage.Content).With(ServerContent.SettingsFile, settings => settings["maxMatch3Level"] = 2 * Wins);
        var options = ServerOptions.Embedded with { EverybodyIsDeveloper = true };
        var server = new GameServer(SqliteDatabase.Open(Path.Combine(folder, "a.db")), content, options);
        using var transport = new EmbeddedTransport(server, work => work());
        var api = new ClientAPI(new(transport, "1"));
        var login = LogIn(api);
        new DataAPI(api.Settings, api.Context).SetObjectsAsync(new Dictionary<string, JToken> { ["CoreData"] = CoreData(30) }).Wait();
        api.SetPlayerDataAsync(new Dictionary<string, string> { ["Narrative"] = """{"StoryChapter": 3}""" }).Wait();
        api.RunFunctionAsync(new("UpdateEvents")).Wait();
        api.RunFunctionAsync(new("RedeemReceipt", new() { ["productId"] = "vx_bundle_graduate", ["receipt"] = "pretend:1" })).Wait();

        using var bare = new SqliteConnection($"Data Source={Path.Combine(folder, "b.db")};Pooling=false");
        bare.Open();
        Execute(bare, "PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; CREATE TABLE t (n); INSERT INTO t VALUES (0)");
        var (served, plain) = (new double[Wins], new double[Wins]);
        for (int win = 0; win < Wins; win++)
        {
            var args = new { name = "CompleteMatch3Level", parameter = WinOf(30 + win, login.PlayerId) };
            string body = Wire.ToJson(new { requestId = $"{win}", appVersion = "1", args }).ToText();
            served[win] = Time(() => Trace.Assert(server.Handle("RunFunction", login.EntityToken.Token, body).Json.Contains("coreData")));
            plain[win] = Time(() => Execute(bare, "BEGIN IMMEDIATE; UPDATE t SET n = n + 1; COMMIT"));
        }
        Console.WriteLine($"A won level: {Median(served):F3} ms; a bare transaction: {Median(plain):F3} ms; "
            + $"{Median(served) / Median(plain):F1} times as long (3 allowed)");
    }

    /// <summary>The call, and how much more the frames that process its answer cost than idle ones.</summary>
    static void MeasureMainThread(string folder)
    {
        EngineLog.WritesToTerminal = false;
        using var stage = new Stage([]);
        AppFolders.Use(folder, folder);
        ServerConnection.OpenOnDevice();
        stage.StartGame();
        stage.Step(300);
        var (user, costs) = (ServerService.User, new List<double>());
        for (int level = 1; level <= 60; level++)
        {
            double resting = Median([.. Enumerable.Range(0, 5).Select(_ => stage.Step())]);
            long start = ThreadTime.Now;
            var call = user.RunGenericUpdateServerScript("Entity-CompleteMatch3Level", WinOf(level, user.UserData.UserMasterId));
            double cost = (ThreadTime.Now - start) / 1e6;
            for (; !call.IsCompleted; cost += stage.Step() - resting) Thread.Sleep(16);
            call.Wait();
            costs.Add(cost);
        }
        Console.WriteLine($"Of the main thread: median {Median([.. costs]):F2} ms (2 allowed); the first time {costs[0]:F2} ms");
    }

    /// <summary>Not over the web, where an address may create only twenty an hour.</summary>
    static List<AuthenticationContext> MakeAccounts(Hosting.HostOptions options)
    {
        var server = new GameServer(options.OpenDatabase(), ServerContent.Load(options.Content), ServerOptions.Embedded);
        using var transport = new EmbeddedTransport(server, work => work());
        return [.. Enumerable.Range(0, Accounts).Select(_ => LogIn(new(new(transport, "1"))).AuthenticationContext)];
    }

    /// <returns>The duration of each call in milliseconds.</returns>
    static double[] Play(List<ClientAPI> games, int callsOfEach)
    {
        var times = new double[games.Count * callsOfEach];
        Parallel.ForAsync(0, times.Length, new ParallelOptions { MaxDegreeOfParallelism = CallsAtOnce }, async (at, _) =>
        {
            var (api, turn) = (games[at % games.Count], at / games.Count);
            var data = new DataAPI(api.Settings, api.Context);
            long start = Stopwatch.GetTimestamp();
            ApiAnswer answer = ((turn + at) % 10) switch
            {
                0 => await data.SetObjectsAsync(new Dictionary<string, JToken> { ["CoreData"] = CoreData(level: 1, playTime: at) }),
                < 4 => await data.GetObjectsAsync(),
                < 7 => await api.GetInventoryAsync(),
                _ => await api.GetPlayerDataAsync(),
            };
            times[at] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            if (answer.Error != null) throw new InvalidOperationException(answer.Error.Report);
        }).Wait();
        return times;
    }

    static LoginResult LogIn(ClientAPI api) => api.LoginAsync(LoginKind.Device, $"Standalone-{Guid.NewGuid():N}", true).Result.Result!;

    static JObject CoreData(int level, float playTime = 0) => new()
    {
        ["SaveVersion"] = 3, ["Match3Level"] = level, ["ELevel"] = 1, ["FirstName"] = "Robin", ["PlayTime"] = playTime,
    };

    static Dictionary<string, object?> WinOf(int level, string player) => new()
    {
        ["Level"] = level ^ ServerService.GetStableServerHash(player),
        ["CoinsEarned"] = 80,
        ["CascadeEventGivenPoints"] = 12,
        ["AddLife"] = false,
        ["LivesData"] = new { extraLives = 0, rechargeTimes = Array.Empty<long>() },
        ["Streak"] = 0,
    };

    static void Execute(SqliteConnection connection, string statements)
    {
        using var command = new SqliteCommand(statements, connection);
        command.ExecuteNonQuery();
    }

    static double Time(Action work)
    {
        long start = Stopwatch.GetTimestamp();
        work();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    static double Median(double[] values) => values.Order().ElementAt(values.Length / 2);
}
