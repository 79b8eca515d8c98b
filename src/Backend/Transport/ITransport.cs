namespace Backend.Transport;

/// <summary>The connection to a server: JSON in, JSON out.</summary>
public interface ITransport
{
    /// <summary>The base of relative file addresses.</summary>
    Uri Address { get; }

    /// <summary>Handles requests to file addresses. It belongs to the transport, so don't dispose of it.</summary>
    HttpMessageHandler FileHandler { get; }

    /// <summary>If the server can't be reached or is too slow, the result is an ordinary error answer.</summary>
    /// <param name="token">From the last login; null before it.</param>
    /// <param name="body"><c>{"requestId", "appVersion", "args"}</c></param>
    /// <returns><c>{"result"}</c> or <c>{"error"}</c></returns>
    /// <exception cref="HttpRequestException">The response was cut off: the call may or may not have been carried out.</exception>
    Task<string> SendAsync(string operation, string? token, string body);
}
