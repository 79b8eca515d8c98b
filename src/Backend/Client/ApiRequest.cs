using Newtonsoft.Json.Linq;

namespace Backend.Client;

/// <summary>One call. Its arguments may hold secrets, and never go into a log.</summary>
public class ApiRequest(string endpoint, JObject arguments)
{
    /// <summary>The operation, such as "GetPlayerData".</summary>
    public string Endpoint { get; } = endpoint;

    /// <summary>The saved objects, player data or files that are loaded or saved; empty stands for all.</summary>
    public IReadOnlyList<string> Keys { get; init; } = [];

    internal JObject Arguments { get; } = arguments;
}

/// <summary>A call of a cloud function.</summary>
/// <param name="functionName">Without "Standard-" or "Entity-".</param>
/// <param name="recordAsEvent">Whether the server notes the call among the player's events.</param>
public sealed class FunctionRequest(string functionName, JObject? parameter = null, uint revision = 1, bool recordAsEvent = false)
    : ApiRequest("RunFunction", new JObject
    {
        ["name"] = functionName,
        ["parameter"] = parameter ?? [],
        ["revision"] = revision,
        ["recordAsEvent"] = recordAsEvent,
    })
{
    public string FunctionName { get; } = functionName;
    public JObject? Parameter { get; } = parameter;
}

public enum ApiPhase
{
    Before = 0,
    After = 1,
}

/// <param name="Result">Set after a call that succeeded.</param>
public sealed record ApiNotification(string Endpoint, ApiPhase Phase, ApiRequest? Request, object? Result = null);

/// <summary>Tells a debugging tool of every call, on the caller's thread.</summary>
public static class ApiNotifications
{
    /// <summary>Before each call, and after each that succeeded.</summary>
    public static event Action<ApiNotification>? Notified;

    /// <summary>After each call that failed.</summary>
    public static event Action<ApiRequest, ApiError>? Failed;

    internal static void Notify(ApiRequest request, ApiPhase phase, object? result = null) =>
        Notified?.Invoke(new(request.Endpoint, phase, request, result));

    internal static void Fail(ApiRequest request, ApiError error) => Failed?.Invoke(request, error);
}
