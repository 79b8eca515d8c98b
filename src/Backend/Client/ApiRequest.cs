using Newtonsoft.Json.Linq;

namespace Backend.Client;

/// <summary>One call. Its arguments may contain secrets, so they are never logged.</summary>
public class ApiRequest(string endpoint, JObject arguments)
{
    /// <summary>The operation, such as "GetPlayerData".</summary>
    public string Endpoint { get; } = endpoint;

    /// <summary>The saved objects, player data or files to load or save; empty means all.</summary>
    public IReadOnlyList<string> Keys { get; init; } = [];

    internal JObject Arguments { get; } = arguments;
}

/// <summary>A call to a cloud function.</summary>
/// <param name="functionName">Without "Standard-" or "Entity-".</param>
/// <param name="recordAsEvent">Whether the server records the call as one of the player's events.</param>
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

/// <param name="Result">Set after a successful call.</param>
public sealed record ApiNotification(string Endpoint, ApiPhase Phase, ApiRequest? Request, object? Result = null);

/// <summary>Reports every call to debugging tools, on the caller's thread.</summary>
public static class ApiNotifications
{
    /// <summary>Raised before each call, and after each successful one.</summary>
    public static event Action<ApiNotification>? Notified;

    /// <summary>Raised after each failed call.</summary>
    public static event Action<ApiRequest, ApiError>? Failed;

    internal static void Notify(ApiRequest request, ApiPhase phase, object? result = null) =>
        Notified?.Invoke(new(request.Endpoint, phase, request, result));

    internal static void Fail(ApiRequest request, ApiError error) => Failed?.Invoke(request, error);
}
