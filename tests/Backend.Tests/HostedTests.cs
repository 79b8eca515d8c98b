using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using System.Text;
using Hosting;
using static Backend.Tests.Player;

namespace Backend.Tests;

/// <summary>The server on the web, and the connection to it.</summary>
public sealed class HostedTests : ServerTest
{
    internal const string AnyPort = "http://127.0.0.1:0";

    [Fact]
    public async Task Two_friends_exchange_lives_over_the_web_across_a_server_restart()
    {
        Server.Options = new() { Clock = () => Now };
        var host = await WebHost.StartAsync(Server, AnyPort);
        string address = host.Address;
        using HttpTransport one = new(address), other = new(address);
        var (ada, bea) = (new Player(one), new Player(other));
        ada.Befriend(bea);
        ada.Run("GiftLife", new { friendId = bea.Id });

        await host.DisposeAsync();
        var error = (await bea.Call("GiftLife", new { friendId = ada.Id })).Error!;
        Assert.Equal((400, "BadRequest", ApiErrorCode.ServiceUnavailable), (error.HttpCode, error.HttpStatus, error.Code));

        await using var again = await WebHost.StartAsync(Server, address);
        bea.Run("GiftLife", new { friendId = ada.Id });
        Assert.Equal(bea.Id, (string?)Assert.Single(ada.Mail)["Data"]!["GifterId"]);
        Assert.Empty(bea.Run("AcceptGift", new { friendId = ada.Id })["notificationData"]!["notifications"]!);
    }

    [Fact]
    public async Task Files_and_errors_cross_the_web_intact_and_oversized_requests_are_refused()
    {
        await using var host = await WebHost.StartAsync(Server, AnyPort);
        using var transport = new HttpTransport(host.Address);
        var player = new Player(transport);
        using var http = player.Api.Settings.CreateHttpClient();
        await http.PutAsync(ResultOf(player.Data.StartUploadsAsync("a")).Files[0].Url, new StringContent("\"Zoë\""));
        ResultOf(player.Data.FinishUploadsAsync("a"));
        Assert.Equal("\"Zoë\"", await http.GetStringAsync(ResultOf(player.Data.ListFilesAsync()).Files[0].Url));

        Assert.Equal(ApiErrorCode.NotLoggedIn, ErrorOf(new ClientAPI(player.Api.Settings).GetTimeAsync()));
        Assert.Equal(ApiErrorCode.InvalidRequest, ErrorOf(player.Api.SetContactEmailAsync(new string('x', GameServer.LongestRequest))));
    }

    [Theory]
    [InlineData("PEM with its key", true), InlineData("PEM and a locked key", true), InlineData("PKCS 12 with a password", true)]
    [InlineData("PEM without a key", false), InlineData("PKCS 12 with another password", false), InlineData("a letter", false)]
    public async Task The_server_accepts_PEM_and_PKCS_12_certificates_and_reports_unusable_ones(string kind, bool serves)
    {
        const string Password = "swordfish";
        Environment.SetEnvironmentVariable(HostOptions.PasswordVariable, kind == "PEM with its key" ? null : Password);
        using var key = RSA.Create(2048);
        var request = new CertificateRequest("CN=ada.test", key, HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1);
        using var made = request.CreateSelfSigned(DateTimeOffset.UtcNow.AddDays(-1), DateTimeOffset.UtcNow.AddDays(1));
        var locking = new PbeParameters(PbeEncryptionAlgorithm.Aes256Cbc, HashAlgorithmName.SHA256, 2048);
        string pem = made.ExportCertificatePem(), folder = Directory.CreateTempSubdirectory("certificate-").FullName;
        string file = Path.Combine(folder, "certificate"), keyFile = Path.Combine(folder, "key");
        File.WriteAllText(keyFile, key.ExportEncryptedPkcs8PrivateKeyPem(Password, locking));
        File.WriteAllBytes(file, kind switch
        {
            "PEM with its key" => Encoding.ASCII.GetBytes($"{pem}\n{key.ExportPkcs8PrivateKeyPem()}"),
            "PKCS 12 with a password" => made.Export(X509ContentType.Pkcs12, Password),
            "PKCS 12 with another password" => made.Export(X509ContentType.Pkcs12, "halibut"),
            "a letter" => "Dear Bea, this is no certificate."u8.ToArray(),
            _ => Encoding.ASCII.GetBytes(pem),
        });

        var start = WebHost.StartAsync(Server, "https://127.0.0.1:0", file, kind == "PEM and a locked key" ? keyFile : null);
        if (serves)
        {
            await using var host = await start;
            using var transport = new HttpTransport(host.Address);
            var error = (await new ClientAPI(new(transport, "1")).GetTimeAsync()).Error!;
            Assert.Equal(ApiErrorCode.ServiceUnavailable, error.Code);
            Assert.Contains("doesn't trust the certificate of 127.0.0.1", error.Message);
        }
        else Assert.Contains("--key", (await Assert.ThrowsAsync<OptionException>(() => start)).Message);
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>All players share one lock there, and one player's many large saves and files would block everybody else.</summary>
    [Fact]
    public async Task Each_player_has_at_most_one_call_in_the_database_at_a_time()
    {
        var database = new CrowdedDatabase();
        using var server = new GameServer(database, Content, new() { Clock = () => Now });
        await using var host = await WebHost.StartAsync(server, AnyPort);
        using var transport = new HttpTransport(host.Address);
        var player = new Player(transport);
        using var http = player.Api.Settings.CreateHttpClient();
        Player[] games = [player, new(transport, player.Secret)];
        string large = $"\"{new string('x', 200_000)}\"";
        var files = ResultOf(player.Data.StartUploadsAsync([.. Enumerable.Range(0, 40).Select(number => $"{number}")])).Files;
        await Task.WhenAll(files.Select((file, number) => Task.Run(async () =>
        {
            var save = games[number % 2].Api.SetPlayerDataAsync(new Dictionary<string, string> { ["Own"] = large });
            Assert.Equal(HttpStatusCode.Created, (await http.PutAsync(file.Url, new StringContent(large))).StatusCode);
            Assert.Null((await save).Error);
        })));
        Assert.Equal(1, database.MostAtOnce);
    }

    /// <summary>If it came first after the server's start, every login would wait for it.</summary>
    [Fact]
    public async Task An_unfinished_upload_by_a_stranger_does_not_block_logins()
    {
        await using var host = await WebHost.StartAsync(Server, AnyPort);
        using var stranger = new TcpClient();
        await stranger.ConnectAsync(IPAddress.Loopback, new Uri(host.Address).Port);
        var line = stranger.GetStream();
        await line.WriteAsync("PUT /v1/files/none HTTP/1.1\r\nHost: x\r\nExpect: 100-continue\r\nContent-Length: 9\r\n\r\n"u8.ToArray());
        byte[] greeting = new byte["HTTP/1.1 100 Continue\r\n\r\n".Length];
        await line.ReadExactlyAsync(greeting);      // the file's turn has come

        using var transport = new HttpTransport(host.Address);
        _ = new Player(transport);
        Assert.False(line.DataAvailable, "The stranger had to be turned away first.");
    }

    /// <summary>Counts simultaneous calls, except for looking up whose turn it is, which takes no time.</summary>
    sealed class CrowdedDatabase : Database
    {
        readonly SqliteDatabase inner = SqliteDatabase.InMemory();
        int present;

        public int MostAtOnce { get; private set; }

        protected internal override string RowLock => inner.RowLock;
        protected internal override string CountingKey => inner.CountingKey;

        public override T InTransaction<T>(Func<Sql, T> work)
        {
            if (typeof(T) == typeof(string)) return inner.InTransaction(work);
            MostAtOnce = Math.Max(MostAtOnce, Interlocked.Increment(ref present));
            try { return inner.InTransaction(work); }
            finally { Interlocked.Decrement(ref present); }
        }

        public override bool IsBusy(Exception failure) => inner.IsBusy(failure);

        public override void Dispose() => inner.Dispose();
    }

    [Theory]
    [InlineData("HTTP/1.1 502 Bad Gateway\r\nContent-Length: 6\r\n\r\n<html>", ApiErrorCode.ServiceUnavailable)]
    [InlineData("HTTP/1.1 307 Elsewhere\r\nLocation: http://localhost:1/\r\nContent-Length: 0\r\n\r\n", ApiErrorCode.InvalidRequest)]
    [InlineData("HTTP/1.1 200 OK\r\nContent-Length: 99\r\n\r\n{\"result\"", null)]
    [InlineData("HTTP/1.1 200 OK\r\nContent-Length: 6\r\n\r\n<html>", null)]
    [InlineData(null, ApiErrorCode.GatewayTimeout)]
    public async Task A_reply_that_is_not_a_proper_server_answer_becomes_a_known_error(string? sent, ApiErrorCode? error)
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        var patience = TimeSpan.FromSeconds(sent == null ? 0.2 : 30);
        using var transport = new HttpTransport($"http://{listener.LocalEndpoint}") { Patience = patience };
        var call = new ClientAPI(new(transport, "1")).GetTimeAsync();
        using var socket = sent == null ? null : await listener.AcceptSocketAsync();
        socket?.Receive(new byte[4096]);
        socket?.Send(Encoding.ASCII.GetBytes(sent!));
        socket?.Shutdown(SocketShutdown.Send);

        if (error != null) Assert.Equal(error, (await call).Error?.Code);
        else Assert.Equal("Received no data in response", (await Assert.ThrowsAsync<HttpRequestException>(() => call)).Message);
    }

    [Theory]
    [InlineData("http://example.org"), InlineData("ftp://localhost"), InlineData("example.org")]
    public void An_unencrypted_or_invalid_server_address_is_refused(string address) =>
        Assert.Throws<ArgumentException>(() => new HttpTransport(address));

    [Theory]
    [InlineData("Host=127.0.0.1;Port=1;Database=veyra;Password=swordfish"), InlineData("Nonsense=1;Password=swordfish")]
    public void A_database_out_of_reach_is_reported_without_its_password(string connectionString) =>
        Assert.DoesNotContain("swordfish", Assert.Throws<DatabaseException>(() => PostgresDatabase.Open(connectionString)).ToString());
}

/// <summary>The program itself, in a process of its own.</summary>
public sealed class KilledServerTests : IDisposable
{
    const int Kills = 5, PackCredits = 25, StaplerPrice = 5;

    readonly TestDatabase place = new();
    readonly LineToProgram line = new();

    public void Dispose()
    {
        line.Kill();
        place.Dispose();
    }

    [Fact]
    public async Task The_database_stays_consistent_when_the_server_is_killed_at_random_moments()
    {
        line.Start(place.Place);
        using var stop = new CancellationTokenSource();
        var players = Enumerable.Range(0, 4).Select(_ => new Player(line)).ToList();
        var games = players.ConvertAll(player => Task.Run(() => PlayUntil(player, stop.Token)));
        for (int kill = 0; kill < Kills; kill++)
        {
            await line.WaitForAnswers(Random.Shared.Next(1, 40));
            line.Kill();
            line.Start(place.Place);
        }
        await stop.CancelAsync();

        var levels = Wire.Parse(File.ReadAllText(Path.Combine(ServerTest.ContentFolder, ServerContent.StoryFile)))["levels"]!;
        foreach (var (player, rounds) in players.Zip(await Task.WhenAll(games)))
        {
            int won = Math.Min(rounds, ServerTest.LastLevel);
            int extraCoins = Enumerable.Range(1, won).Sum(level => (int?)levels[$"{level}"]?["pays"]?["CN"] ?? 0);
            Assert.Equal((won + 1, won, 200 + 50 * won + extraCoins), ((int)player.Core["Match3Level"]!, player.Stars, player.Coins));
            Assert.Equal((rounds, 20 + rounds * (PackCredits - StaplerPrice)), (player.CountOf("booster_stapler"), player.Credits));
        }
    }

    /// <returns>The number of rounds played, each with a pack, a booster and a level.</returns>
    static async Task<int> PlayUntil(Player player, CancellationToken stop)
    {
        int round = 0;
        while (!stop.IsCancellationRequested)
        {
            round++;
            await Insist(player, "RedeemReceipt", new { productId = "vx_coinpack_one", receipt = $"pretend:{player.Id}{round}" });
            await Insist(player, "PurchaseItem", new { itemId = "booster_stapler", currencyCode = "GM", amount = 1 });
            if (round <= ServerTest.LastLevel) await Insist(player, "CompleteMatch3Level", player.WinOf(round));
        }
        return round;
    }

    /// <summary>Retries, as the game does, until there is a result.</summary>
    static async Task Insist(Player player, string function, object args)
    {
        for (int attempt = 0; attempt < 5000; attempt++, await Task.Delay(20))
        {
            try
            {
                var answer = await player.Call(function, args);
                if (answer.Error is { IsPassing: true }) continue;
                Assert.Equal((null, null), (answer.Error, answer.Result?.Error));
                return;
            }
            catch (HttpRequestException) { }
        }
        Assert.Fail($"{function} never got through.");
    }

    /// <summary>Connects to the current process; each one listens on its own port.</summary>
    sealed class LineToProgram : ITransport
    {
        Process? process;
        HttpTransport? transport;
        int answers;

        public Uri Address => transport!.Address;
        public HttpMessageHandler FileHandler => transport!.FileHandler;

        public void Start(string database)
        {
            string program = Path.Combine(AppContext.BaseDirectory, "Server.dll"), content = ServerTest.ContentFolder;
            string[] arguments =
                [program, "--content", content, "--database", database, "--listen", HostedTests.AnyPort, "--pretend-purchases"];
            var start = new ProcessStartInfo("dotnet", arguments) { RedirectStandardOutput = true, RedirectStandardError = true };
            process = Process.Start(start)!;
            string greeting = process.StandardOutput.ReadLine() ?? throw new InvalidOperationException(process.StandardError.ReadToEnd());
            transport = new(greeting.Split(' ')[^1]);
            answers = 0;
        }

        public void Kill()
        {
            process?.Kill();
            process?.WaitForExit();
            process?.Dispose();
            process = null;
        }

        public async Task WaitForAnswers(int count)
        {
            for (int look = 0; look < 30_000 && Volatile.Read(ref answers) < count; look++) await Task.Delay(1);
            Assert.True(answers >= count, "The server doesn't answer.");
        }

        public async Task<string> SendAsync(string operation, string? token, string body)
        {
            string answer = await transport!.SendAsync(operation, token, body);
            if (answer.StartsWith("{\"result\"", StringComparison.Ordinal)) Interlocked.Increment(ref answers);
            return answer;
        }
    }
}
