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

/// <summary>Puts a server on the web: a call is <c>POST /v1/OPERATION</c> with a bearer token, a file is <c>/v1/files/TICKET</c>.</summary>
public sealed class WebHost : IAsyncDisposable
{
    /// <summary>A call holds its thread while it waits for the database, and the pool would add more only slowly.</summary>
    const int ReadyThreads = 64;

    /// <summary>Of one player's calls. More are told to try again.</summary>
    const int LongestQueue = 100;

    /// <summary>In bytes. A login is shorter, and so is whatever a game sends whose login has run out.</summary>
    const int LongestOfStranger = 128 * 1024;

    readonly GameServer server;
    readonly WebApplication app;

    WebHost(GameServer server, string listen, string? certificate, string? key)
    {
        this.server = server;
        var builder = WebApplication.CreateSlimBuilder(new WebApplicationOptions { ContentRootPath = AppContext.BaseDirectory });
        NameCertificate(builder.Configuration.GetSection("Kestrel:Certificates:Default"), certificate, key);
        builder.WebHost.UseKestrelHttpsConfiguration().UseUrls(listen);
        // The server itself turns down what is too long: cut off here, its sender might hear nothing.
        builder.WebHost.ConfigureKestrel(kestrel => kestrel.Limits.MaxRequestBodySize = 2 * GameServer.LongestRequest);
        builder.Logging.SetMinimumLevel(LogLevel.Warning);      // below it every path is logged, and those of files hold tickets
        builder.Logging.AddFilter("Microsoft.Extensions.Hosting", LogLevel.None);       // StartAsync says in a line why it can't start
        builder.Services.AddRateLimiter(turns =>
            (turns.GlobalLimiter, turns.RejectionStatusCode) = (TakeTurns(), StatusCodes.Status429TooManyRequests));
        app = builder.Build();

        // A proxy on this machine says whom it speaks for, so that the limit on new accounts doesn't hit all players at once.
        app.UseForwardedHeaders(new() { ForwardedHeaders = ForwardedHeaders.XForwardedFor });
        app.UseRateLimiter();
        app.MapPost("/v1/{operation}", AnswerCall);
        app.MapMethods("/v1/files/{ticket}", ["GET", "PUT"], AnswerFile);
    }

    /// <summary>With the port that was chosen, where 0 was asked for.</summary>
    public string Address => app.Urls.First();

    /// <exception cref="OptionException">Nobody can listen at that address, or not with that certificate.</exception>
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

    /// <summary>Until the process is asked to end.</summary>
    public Task WaitForShutdownAsync() => app.WaitForShutdownAsync();

    /// <summary>Answers the calls that are under way first.</summary>
    public async ValueTask DisposeAsync()
    {
        await app.StopAsync();
        await app.DisposeAsync();
    }

    /// <summary>The web server looks for a PEM certificate's key only where it is told to, and for files beside the program.</summary>
    static void NameCertificate(IConfigurationSection settings, string? certificate, string? key)
    {
        const string File = "Path", Key = "KeyPath";
        if ((certificate ?? settings[File]) is not { } file) return;
        settings[File] = Path.GetFullPath(file);
        bool isPem = System.IO.File.Exists(file) && System.IO.File.ReadAllText(file).Contains("-----BEGIN ");
        if ((key ?? settings[Key] ?? (isPem ? file : null)) is { } place) settings[Key] = Path.GetFullPath(place);
    }

    /// <summary>
    /// The calls and files of one player wait for each other here: at the database they would hold up everybody else. A login waits for
    /// nobody, and so neither does a file whose player isn't known: the first of two limits under one key would hold for both.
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

    /// <summary>Whom the limits count. With the sixth version of addresses, a home has 2^64 that begin alike.</summary>
    static string AddressOf(ConnectionInfo line) =>
        line.RemoteIpAddress is { AddressFamily: AddressFamily.InterNetworkV6, IsIPv4MappedToIPv6: false } caller
            ? Convert.ToHexString(caller.GetAddressBytes().AsSpan(..8))
            : $"{line.RemoteIpAddress}";

    /// <summary>What strangers send would else fill the memory: all of it is kept until it has arrived.</summary>
    static void LimitStranger(HttpContext context, bool isStranger)
    {
        if (isStranger) context.Features.GetRequiredFeature<IHttpMaxRequestBodySizeFeature>().MaxRequestBodySize = LongestOfStranger;
    }

    /// <summary>Null for one that is too long, or breaks off.</summary>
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
