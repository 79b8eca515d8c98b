using Backend.Transport;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Backend.Client;

/// <summary>Which server to call, and as which version of the game.</summary>
public sealed record ApiSettings(ITransport Transport, string AppVersion)
{
    /// <summary>Identifies the game in logs. A server hosts only one game, so it ignores this.</summary>
    public string TitleId { get; init; } = "";

    /// <summary>For uploading and downloading files and content: an embedded server has no port to connect to.</summary>
    public HttpClient CreateHttpClient() => new(Transport.FileHandler, disposeHandler: false);
}

/// <summary>The caller. API objects are created only once, so each login updates the context that they share.</summary>
public sealed class AuthenticationContext
{
    public string? PlayerId { get; internal set; }
    public EntityKey? Entity { get; internal set; }

    internal string? Token { get; set; }
    internal RequestIds RequestIds { get; } = new();
}

/// <summary>
/// The base of all API objects. Errors are returned in the answer; only a response that was cut off throws an
/// <see cref="HttpRequestException"/>. Calls resume on the caller's thread.
/// </summary>
public abstract class Api(ApiSettings settings, AuthenticationContext? context)
{
    public ApiSettings Settings { get; } = settings;
    public AuthenticationContext Context { get; } = context ?? new();

    private protected static ApiRequest Request(string endpoint, object? arguments = null, IEnumerable<string>? keys = null) =>
        new(endpoint, arguments == null ? [] : Wire.ToJson(arguments)) { Keys = [.. keys ?? []] };

    private protected async Task<ApiAnswer<T>> Send<T>(ApiRequest request)
        where T : class
    {
        var id = Context.RequestIds.Take(request);
        var body = new JObject { ["requestId"] = id.Value, ["appVersion"] = Settings.AppVersion, ["args"] = request.Arguments };
        ApiNotifications.Notify(request, ApiPhase.Before);
        ApiAnswer<T> answer;
        try
        {
            answer = Read<T>(request, await Settings.Transport.SendAsync(request.Endpoint, Context.Token, body.ToText()));
        }
        catch (HttpRequestException failure)
        {
            Context.RequestIds.KeepForRetry(id);
            ApiNotifications.Fail(request, new(ApiErrorCode.ServiceUnavailable, failure.Message) { Endpoint = request.Endpoint });
            throw;
        }
        if (answer.Error is { IsPassing: true }) Context.RequestIds.KeepForRetry(id);
        if (answer.Error != null) ApiNotifications.Fail(request, answer.Error);
        else ApiNotifications.Notify(request, ApiPhase.After, answer.Result);
        return answer;
    }

    static ApiAnswer<T> Read<T>(ApiRequest request, string text)
        where T : class
    {
        try
        {
            var answer = Wire.Parse(text) as JObject;
            if (answer?["result"] is JObject result) return new(request, result.ToObject<T>(Wire.Serializer), null);
            if (answer?["error"] is not JObject error) throw new HttpRequestException(Wire.BrokenOff);
            var code = (ApiErrorCode?)(int?)error["code"] ?? ApiErrorCode.InternalServerError;
            return new(request, null, new(code, (string?)error["message"] ?? "") { Endpoint = request.Endpoint });
        }
        catch (JsonException cut)
        {
            throw new HttpRequestException(Wire.BrokenOff, cut);
        }
    }
}
