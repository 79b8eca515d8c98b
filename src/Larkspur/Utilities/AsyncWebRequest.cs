using Engine;

namespace Larkspur.Utilities;

/// <summary>
/// Web requests that return text or an object read from JSON. On an error, the promise versions fail with its text; the task
/// versions log it and return a default value.
/// </summary>
public static class AsyncWebRequest
{
    public enum ServerRequestType { GET = 0, POST = 1, PUT = 2 }

    /// <summary>Seconds.</summary>
    public const int REQUEST_TIMEOUT_LIMIT = 15;

    static IJSONProcessor jsonProcessor = new EngineJsonProcessor();

    [System.Diagnostics.CodeAnalysis.AllowNull]
    public static IJSONProcessor JsonProcessor
    {
        get => jsonProcessor;
        set => jsonProcessor = value ?? new EngineJsonProcessor();
    }

    /// <summary>The host and the key for updating files. No file can be updated while this is null.</summary>
    public static FileUpdateAccess? FileUpdates { get; set; }

    public static AsyncResult<T> SendRequest<T>(ServerRequestType _type, string _url, string _body = "") =>
        Promise<T>(CreateSendRequest(_type, _url, _body));

    public static async Task<T?> SendRequestAsync<T>(ServerRequestType _type, string _url, string _body = "") =>
        await Answer<T>(CreateSendRequest(_type, _url, _body));

    public static AsyncResult<T> SendPostRequest<T>(string _url, WebForm _form) => Promise<T>(CreateSendRequest(_url, _form));

    public static async Task<T?> SendPostRequestAsync<T>(string _url, WebForm _form) => await Answer<T>(CreateSendRequest(_url, _form));

    public static AsyncResult<T> UpdateFile<T>(string _url, WebForm _body) => Promise<T>(CreateFileUpdate(_url, _body));

    public static async Task<T?> UpdateFileAsync<T>(string _url, WebForm _body) => await Answer<T>(CreateFileUpdate(_url, _body));

    static WebRequest CreateSendRequest(ServerRequestType type, string url, string body)
    {
        var request = type switch
        {
            ServerRequestType.GET => WebRequest.Get(url),
            ServerRequestType.POST => WebRequest.Post(url, body, "application/json"),
            ServerRequestType.PUT => new WebRequest("PUT", url) { Body = System.Text.Encoding.UTF8.GetBytes(body) },
            _ => throw new ArgumentException("Invalid Server Request Type", "_type"),
        };
        request.TimeOut = REQUEST_TIMEOUT_LIMIT;
        return request;
    }

    static WebRequest CreateSendRequest(string url, WebForm form)
    {
        var request = WebRequest.Post(url, form);
        request.TimeOut = REQUEST_TIMEOUT_LIMIT;
        return request;
    }

    /// <summary>The key is sent only to the configured host, and only encrypted.</summary>
    static WebRequest CreateFileUpdate(string url, WebForm form)
    {
        if (FileUpdates is not { } access) throw new InvalidOperationException("Files can't be updated: no access key is set for it");
        if (!Uri.TryCreate(url, UriKind.Absolute, out var address) || address.Scheme != Uri.UriSchemeHttps
            || !address.Host.Equals(access.Host, StringComparison.OrdinalIgnoreCase))
            throw new ArgumentException($"Files are updated over https at {access.Host} only", "_url");
        var request = CreateSendRequest(url, form);
        request.Headers.Add("api", access.Key);
        request.FollowsRedirects = false;
        return request;
    }

    static AsyncResult<T> Promise<T>(WebRequest request)
    {
        WebOperation sent;
        try { sent = request.Send(); }
        catch (ArgumentException failure)
        {
            EngineLog.Exception(failure);
            return AsyncResult<T>.CreateAlreadyFailed("Failed to send the web request");
        }
        var promise = new AsyncResult<T>();
        sent.Completed += operation => promise.Complete(ProcessWebRequestResult(operation, promise)!);
        return promise;
    }

    static async Task<T?> Answer<T>(WebRequest request)
    {
        var operation = request.Send();
        await operation;
        return ProcessWebRequestResult<T>(operation, null);
    }

    static T? ProcessWebRequestResult<T>(WebOperation operation, AsyncResult<T>? promise)
    {
        if (!operation.Succeeded)
        {
            string error = $"Web request error ({operation.Address}):\n{operation.Error} - {operation.Text}";
            EngineLog.Error(error);
            promise?.FailWithError(error);
            return default;
        }
        if (typeof(T) == typeof(string)) return (T)(object)operation.Text;
        try { return JsonProcessor.DeserialiseObject<T>(operation.Text); }
        catch (Exception failure)
        {
            EngineLog.Exception(failure);
            promise?.FailWithError(failure.ToString());
            return default;
        }
    }
}

/// <summary>Converts objects to JSON and back.</summary>
public interface IJSONProcessor
{
    string SerialiseObject(object _obj);
    T? DeserialiseObject<T>(string _json);

    /// <summary>Overwrites the fields that the JSON contains, and leaves the others unchanged.</summary>
    void PopulateObject(object _obj, string _json);
}

/// <summary>Uses the engine's own JSON format for authored members.</summary>
public sealed class EngineJsonProcessor : IJSONProcessor
{
    public string SerialiseObject(object _obj) => FieldJson.Write(_obj);
    public T? DeserialiseObject<T>(string _json) => FieldJson.Read<T>(_json);
    public void PopulateObject(object _obj, string _json) => FieldJson.Fill(_obj, _json);
}

/// <summary>The host and the key for updating files. Comes from a build setting, and is never logged.</summary>
public sealed class FileUpdateAccess(string host, string key)
{
    public string Host { get; } = host;

    internal string Key { get; } = key;
}
