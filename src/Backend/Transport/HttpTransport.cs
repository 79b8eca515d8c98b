using System.Net;
using System.Security.Authentication;
using System.Text;
using Backend.Client;

namespace Backend.Transport;

/// <summary>Connects to a hosted server.</summary>
public sealed class HttpTransport : ITransport, IDisposable
{
    readonly HttpClient client;

    /// <exception cref="ArgumentException">The address is invalid, or would send logins over the network unencrypted.</exception>
    public HttpTransport(string address)
    {
        if (!Uri.TryCreate(address.TrimEnd('/') + "/", UriKind.Absolute, out var root) || root.Scheme is not ("http" or "https"))
            throw new ArgumentException($"\"{address}\" isn't a server address. Write it like https://example.org.");
        if (root.Scheme == "http" && !root.IsLoopback)
            throw new ArgumentException($"The address \"{address}\" must begin with https, since it isn't this machine.");
        Address = new Uri(root, "v1/");
        client = new HttpClient(FileHandler) { Timeout = Timeout.InfiniteTimeSpan };
    }

    public Uri Address { get; }

    /// <summary>Doesn't follow redirects, which could send a login to another host.</summary>
    public HttpMessageHandler FileHandler { get; } = new SocketsHttpHandler { AllowAutoRedirect = false };

    /// <summary>The timeout for an answer.</summary>
    public TimeSpan Patience { get; init; } = TimeSpan.FromSeconds(14);

    public async Task<string> SendAsync(string operation, string? token, string body)
    {
        using var message = new HttpRequestMessage(HttpMethod.Post, new Uri(Address, operation));
        message.Content = new StringContent(body, Encoding.UTF8, "application/json");
        if (token != null) message.Headers.Authorization = new("Bearer", token);
        using var timeOut = new CancellationTokenSource(Patience);
        try
        {
            using var response = await client.SendAsync(message, timeOut.Token);
            string text = await response.Content.ReadAsStringAsync(timeOut.Token);
            bool isFromServer = response.IsSuccessStatusCode || text.StartsWith("{\"error\":{\"httpCode\"", StringComparison.Ordinal);
            return isFromServer ? text : Wire.Answer(ErrorOfProxy(response.StatusCode));
        }
        catch (OperationCanceledException)
        {
            return Wire.Answer(new ApiError(ApiErrorCode.GatewayTimeout, $"No answer in {Patience.TotalSeconds:0.#} s."));
        }
        catch (HttpRequestException failure) when (NeverConnected(failure))
        {
            // A rejected certificate is the innermost exception; any other TLS failure has a further one inside.
            string why = failure.InnerException is AuthenticationException { InnerException: null } distrust
                ? $"This computer doesn't trust the certificate of {Address.Authority}. {distrust.Message}"
                : failure.Message;
            return Wire.Answer(new ApiError(ApiErrorCode.ServiceUnavailable, why));
        }
        catch (Exception failure) when (failure is HttpRequestException or IOException)
        {
            throw new HttpRequestException(Wire.BrokenOff, failure);
        }
    }

    public void Dispose() => client.Dispose();

    static bool NeverConnected(HttpRequestException failure) => failure.HttpRequestError is HttpRequestError.ConnectionError
        or HttpRequestError.NameResolutionError or HttpRequestError.SecureConnectionError or HttpRequestError.ProxyTunnelError;

    static ApiError ErrorOfProxy(HttpStatusCode status)
    {
        var code = (int)status switch
        {
            429 => ApiErrorCode.APIClientRequestRateLimitExceeded,
            502 or 503 => ApiErrorCode.ServiceUnavailable,
            504 => ApiErrorCode.GatewayTimeout,
            >= 500 => ApiErrorCode.InternalServerError,
            _ => ApiErrorCode.InvalidRequest,
        };
        return new(code, $"Something on the way to the server answered {(int)status}.");
    }
}
