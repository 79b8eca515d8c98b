using Backend.Client;
using Backend.Transport;
using Larkspur.Versioning;

namespace Veyra.Server;

/// <summary>The server that this run of the game talks to.</summary>
public static class ServerConnection
{
    /// <summary>What every API object is made from. It leads to whatever <see cref="Transport"/> is at the time of a call.</summary>
    public static ApiSettings Settings { get; } = new(new CurrentTransport(), CurrentBundleVersion.Version);

    /// <summary>Whether the server runs in this process, where calls need no rate limit.</summary>
    public static bool IsEmbedded => Transport is not HttpTransport;

    public static ITransport Transport { get; set; } = null!;

    sealed class CurrentTransport : ITransport
    {
        public Uri Address => Transport.Address;
        public HttpMessageHandler FileHandler => Transport.FileHandler;
        public Task<string> SendAsync(string operation, string? token, string body) => Transport.SendAsync(operation, token, body);
    }
}
