using System.Net;
using System.Text;

namespace Engine;

/// <summary>One http or https request. It is sent once, and its response is read from the operation.</summary>
public sealed class WebRequest(string method, string address)
{
    static readonly HttpClient client = CreateClient(followsRedirects: true), stayingClient = CreateClient(followsRedirects: false);

    public string Method { get; } = method;

    public string Address { get; } = address;

    /// <summary>The request body; null for none.</summary>
    public byte[]? Body { get; set; }

    public string ContentType { get; set; } = "";

    public Dictionary<string, string> Headers { get; } = [];

    /// <summary>Seconds until an unanswered request fails. A dead network must not hold anything up.</summary>
    public float TimeOut { get; set; } = 15;

    /// <summary>If false, headers meant for one host are never sent on to another.</summary>
    public bool FollowsRedirects { get; set; } = true;

    public static WebRequest Get(string address) => new("GET", address);

    public static WebRequest Post(string address, string text, string contentType) =>
        new("POST", address) { Body = Encoding.UTF8.GetBytes(text), ContentType = contentType };

    public static WebRequest Post(string address, WebForm form)
    {
        var pairs = form.Fields.Select(f => $"{WebUtility.UrlEncode(f.Key)}={WebUtility.UrlEncode(f.Value)}");
        return Post(address, string.Join('&', pairs), "application/x-www-form-urlencoded");
    }

    /// <exception cref="ArgumentException">The address isn't an http or https address.</exception>
    public WebOperation Send()
    {
        if (!Uri.TryCreate(Address, UriKind.Absolute, out var uri) || uri.Scheme is not ("http" or "https"))
            throw new ArgumentException($"\"{Address}\" isn't an http or https address.");
        var operation = new WebOperation(Address);
        operation.Run(Exchange(uri)).Forget();
        return operation;
    }

    async Task<WebAnswer> Exchange(Uri uri)
    {
        using var message = new HttpRequestMessage(new HttpMethod(Method), uri);
        if (Body != null)
        {
            message.Content = new ByteArrayContent(Body);
            if (ContentType != "") message.Content.Headers.TryAddWithoutValidation("Content-Type", ContentType);
        }
        foreach (var (name, value) in Headers)
            if (!message.Headers.TryAddWithoutValidation(name, value)) message.Content?.Headers.TryAddWithoutValidation(name, value);

        using var timeOut = new CancellationTokenSource(TimeSpan.FromSeconds(TimeOut));
        try
        {
            using var response = await (FollowsRedirects ? client : stayingClient).SendAsync(message, timeOut.Token);
            var body = await response.Content.ReadAsByteArrayAsync(timeOut.Token);
            string error = response.IsSuccessStatusCode
                ? ""
                : $"HTTP/{response.Version} {(int)response.StatusCode} {response.ReasonPhrase}";
            return new((int)response.StatusCode, body, error);
        }
        catch (OperationCanceledException) { return new(0, [], $"Request timeout after {TimeOut:0.#} s"); }
        catch (Exception failure) when (failure is HttpRequestException or IOException or InvalidDataException)
        {
            return new(0, [], failure.Message);
        }
    }

    static HttpClient CreateClient(bool followsRedirects) =>
        new(new SocketsHttpHandler { AutomaticDecompression = DecompressionMethods.All, AllowAutoRedirect = followsRedirects })
            { Timeout = Timeout.InfiniteTimeSpan };
}

/// <summary>A request in progress. It completes on the main thread; a handler added after that is called immediately.</summary>
public sealed class WebOperation : FrameCondition
{
    Action<WebOperation>? completed;
    WebAnswer answer;

    internal WebOperation(string address) => Address = address;

    public string Address { get; }
    public bool IsDone { get; private set; }
    public bool Succeeded => IsDone && answer.Error == "";

    /// <summary>The HTTP status, or 0 if there was no response.</summary>
    public int Status => answer.Status;

    /// <summary>What went wrong; empty on success. Starts with the HTTP status if a server responded.</summary>
    public string Error => answer.Error ?? "";
    public byte[] Body => answer.Body ?? [];
    public string Text => Encoding.UTF8.GetString(Body);

    public override bool KeepsWaiting => !IsDone;

    public event Action<WebOperation> Completed
    {
        add { if (IsDone) value(this); else completed += value; }
        remove => completed -= value;
    }

    internal async Task Run(Task<WebAnswer> exchange)
    {
        answer = await exchange;
        IsDone = true;
        completed?.Invoke(this);
        completed = null;
    }
}

/// <param name="Status">The HTTP status, or 0 if there was no response.</param>
/// <param name="Error">What went wrong; empty on success.</param>
readonly record struct WebAnswer(int Status, byte[] Body, string Error);

/// <summary>Fields of a form that is posted to a web address.</summary>
public sealed class WebForm
{
    readonly List<KeyValuePair<string, string>> fields = [];

    public IReadOnlyList<KeyValuePair<string, string>> Fields => fields;

    public WebForm Add(string name, string value)
    {
        fields.Add(new(name, value));
        return this;
    }
}
