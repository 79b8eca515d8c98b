using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
using System.Threading.RateLimiting;
using Backend.Client;
using Backend.Server;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.AspNetCore.HttpOverrides;
using Microsoft.Extensions.Configuration;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;
using Microsoft.Extensions.Logging;

namespace Hosting;

/// <summary>Serves HTTP: a call is <c>POST /v1/OPERATION</c> with a bearer token, a file is <c>/v1/files/TICKET</c>.</summary>
public sealed class WebHost : IAsyncDisposable
{
    /// <summary>Calls block their threads while they wait for the database, and the pool adds new ones only slowly.</summary>
    const int ReadyThreads = 64;

    /// <summary>How many calls of one player may wait. More are told to try again.</summary>
    const int LongestQueue = 100;

    /// <summary>In bytes. Logins are shorter, and so is anything sent by a game whose login has expired.</summary>
    const int LongestOfStranger = 128 * 1024;

    readonly GameServer server;
    readonly WebApplication app;

    WebHost(GameServer server, string listen, string? certificate, string? key)
    {
        this.server = server;
        var builder = WebApplication.CreateSlimBuilder(new WebApplicationOptions { ContentRootPath = AppContext.BaseDirectory });
        NameCertificate(builder.Configuration.GetSection("Kestrel:Certificates:Default"), certificate, key);
        builder.WebHost.UseKestrelHttpsConfiguration().UseUrls(listen);
        // The game server itself refuses longer requests: if they were cut off here, the sender might get no answer.
        builder.WebHost.ConfigureKestrel(kestrel => kestrel.Limits.MaxRequestBodySize = 2 * GameServer.LongestRequest);
        builder.Logging.SetMinimumLevel(LogLevel.Warning);      // lower levels log every path, and file paths contain tickets
        builder.Logging.AddFilter("Microsoft.Extensions.Hosting", LogLevel.None);       // StartAsync reports on one line why it can't start
        builder.Services.AddRateLimiter(turns =>
            (turns.GlobalLimiter, turns.RejectionStatusCode) = (TakeTurns(), StatusCodes.Status429TooManyRequests));
        app = builder.Build();

        // A proxy on this machine forwards each caller's address, so that one limit on new accounts doesn't hit all players.
        app.UseForwardedHeaders(new() { ForwardedHeaders = ForwardedHeaders.XForwardedFor });
        app.UseRateLimiter();
        app.MapPost("/v1/{operation}", AnswerCall);
        app.MapMethods("/v1/files/{ticket}", ["GET", "PUT"], AnswerFile);
    }

    /// <summary>Includes the port that was chosen if 0 was requested.</summary>
    public string Address => app.Urls.First();

    /// <exception cref="OptionException">The address or the certificate can't be used.</exception>
    public static async Task<WebHost> StartAsync(GameServer server, string listen, string? certificate = null, string? key = null)
    {
        ThreadPool.GetMinThreads(out int workers, out int ports);
        ThreadPool.SetMinThreads(Math.Max(workers, ReadyThreads), ports);
        WebHost? host = null;
        try
        {
            host = new WebHost(server, listen, certificate, key);
            await host.app.StartAsync();
            return host;
        }
        catch (Exception obstacle) when (obstacle is IOException or UnauthorizedAccessException or SocketException
            or InvalidOperationException or FormatException or CryptographicException or ArgumentException)
        {
            if (host != null) await host.app.DisposeAsync();
            bool isCertificateBad = obstacle is CryptographicException or ArgumentException;
            string cure = certificate == null && listen.StartsWith("https") ? "\n--certificate names a certificate of your own." : "";
            string fault = $"The server can't listen at {listen}. {obstacle.Message}{cure}";
            throw new OptionException(isCertificateBad ? HostOptions.CertificateHelp : fault, obstacle);
        }
    }

    /// <summary>Waits until the process is asked to end.</summary>
    public Task WaitForShutdownAsync() => app.WaitForShutdownAsync();

    /// <summary>Answers pending calls first.</summary>
    public async ValueTask DisposeAsync()
    {
        await app.StopAsync();
        await app.DisposeAsync();
    }

    /// <summary>The web server needs to be told where a PEM certificate's key is, and looks for files beside the program.</summary>
    static void NameCertificate(IConfigurationSection settings, string? certificate, string? key)
    {
        const string File = "Path", Key = "KeyPath";
        if ((certificate ?? settings[File]) is not { } file) return;
        settings[File] = Path.GetFullPath(file);
        bool isPem = System.IO.File.Exists(file) && System.IO.File.ReadAllText(file).Contains("-----BEGIN ");
        if ((key ?? settings[Key] ?? (isPem ? file : null)) is { } place) settings[Key] = Path.GetFullPath(place);
    }

    /// <summary>
    /// One player's calls and files queue here: at the database, they would hold up everybody else. Logins don't queue, and so neither do
    /// files of unknown players: both have the same key, and the first limiter made for a key applies to both.
    /// </summary>
    PartitionedRateLimiter<HttpContext> TakeTurns() => PartitionedRateLimiter.Create<HttpContext, string>(context =>
        PlayerOf(context.Request) is { Length: > 0 } player
            ? RateLimitPartition.GetConcurrencyLimiter(player, _ => new() { PermitLimit = 1, QueueLimit = LongestQueue })
            : RateLimitPartition.GetNoLimiter(""));

    string? PlayerOf(HttpRequest request) =>
        request.RouteValues["ticket"] is string ticket ? server.OwnerOf(ticket)
        : TokenOf(request) is { } token ? server.CallerOf(token)
        : null;

    static string? TokenOf(HttpRequest request)
    {
        const string Bearer = "Bearer ";
        string sent = request.Headers.Authorization.ToString();
        return sent.StartsWith(Bearer, StringComparison.OrdinalIgnoreCase) ? sent[Bearer.Length..] : null;
    }

    /// <summary>The address that limits are counted by. With IPv6, only its first half, as a household has 2^64 that share it.</summary>
    static string AddressOf(ConnectionInfo line) =>
        line.RemoteIpAddress is { AddressFamily: AddressFamily.InterNetworkV6, IsIPv4MappedToIPv6: false } caller
            ? Convert.ToHexString(caller.GetAddressBytes().AsSpan(..8))
            : $"{line.RemoteIpAddress}";

    /// <summary>A request is held in memory until all of it has arrived, so strangers could otherwise fill that.</summary>
    static void LimitStranger(HttpContext context, bool isStranger)
    {
        if (isStranger) context.Features.GetRequiredFeature<IHttpMaxRequestBodySizeFeature>().MaxRequestBodySize = LongestOfStranger;
    }

    /// <summary>Null if the body is too long or cut off.</summary>
    static async Task<byte[]?> ReadBody(HttpRequest request)
    {
        using var body = new MemoryStream();
        try { await request.Body.CopyToAsync(body); }
        catch (IOException) { return null; }
        return body.ToArray();
    }

    async Task AnswerCall(HttpContext context)
    {
        string operation = (string)context.Request.RouteValues["operation"]!;
        LimitStranger(context, operation == "Login" || !server.Knows(TokenOf(context.Request)));
        var answer = await ReadBody(context.Request) is { } body
            ? server.Handle(operation, TokenOf(context.Request), Encoding.UTF8.GetString(body), AddressOf(context.Connection))
            : new(new ApiError(ApiErrorCode.InvalidRequest, "The request is too long."));
        await Write(context.Response, answer.HttpCode, "application/json; charset=utf-8", Encoding.UTF8.GetBytes(answer.Json));
    }

    async Task AnswerFile(HttpContext context)
    {
        LimitStranger(context, server.OwnerOf((string)context.Request.RouteValues["ticket"]!) == "");
        var answer = await ReadBody(context.Request) is { } body
            ? server.HandleFile(context.Request.Method, (string)context.Request.RouteValues["ticket"]!, body)
            : new(StatusCodes.Status400BadRequest, []);
        await Write(context.Response, answer.HttpCode, "application/octet-stream", answer.Body);
    }

    static async Task Write(HttpResponse response, int status, string type, byte[] body)
    {
        (response.StatusCode, response.ContentType, response.ContentLength) = (status, type, body.Length);
        response.Headers.CacheControl = "no-store";
        await response.Body.WriteAsync(body);
    }
}
