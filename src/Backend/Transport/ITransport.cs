namespace Backend.Transport;

/// <summary>The way to a server: JSON text in, JSON text out.</summary>
public interface ITransport
{
    /// <summary>What the addresses of files are relative to.</summary>
    Uri Address { get; }

    /// <summary>Serves the addresses of files. It belongs to the transport: don't dispose of it.</summary>
    HttpMessageHandler FileHandler { get; }

    /// <summary>A server that can't be reached, or is too slow, gives an error answer like any other.</summary>
    /// <param name="token">From the last login; null before it.</param>
    /// <param name="body"><c>{"requestId", "appVersion", "args"}</c></param>
    /// <returns><c>{"result"}</c> or <c>{"error"}</c></returns>
    /// <exception cref="HttpRequestException">The answer broke off: the call may or may not have been carried out.</exception>
    Task<string> SendAsync(string operation, string? token, string body);
}
