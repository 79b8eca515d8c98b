using Backend.Transport;
using Newtonsoft.Json.Linq;

namespace Backend.Client;

/// <summary>
/// Gives each call a random id, and a retry the id of the failed call: the server may have carried that out already, and recognises the
/// retry by its id.
/// </summary>
sealed class RequestIds
{
    /// <summary>Arguments that may differ between a call and its retry.</summary>
    static readonly string[] restless = ["coreData", "LivesData", "customizationData", "Narrative", "GenericData.json"];

    readonly Dictionary<string, string> unanswered = [];

    /// <param name="Call">Name and arguments; null for a call that is safe to repeat.</param>
    public readonly record struct Id(string Value, string? Call);

    public Id Take(ApiRequest request)
    {
        string? call = Describe(request);
        lock (unanswered)
            return new(call != null && unanswered.Remove(call, out string? kept) ? kept : Guid.NewGuid().ToString("N"), call);
    }

    public void KeepForRetry(Id id)
    {
        if (id.Call == null) return;
        lock (unanswered) unanswered[id.Call] = id.Value;
    }

    static string? Describe(ApiRequest request) => request switch
    {
        FunctionRequest function => function.FunctionName + Steady(function.Parameter ?? []),
        { Endpoint: "ConsumeItem" } => request.Endpoint + Steady(request.Arguments),
        _ => null,
    };

    static string Steady(JObject arguments)
    {
        var steady = arguments.Properties().Where(argument => !restless.Contains(argument.Name));
        return new JObject(steady.OrderBy(argument => argument.Name, StringComparer.Ordinal)).ToText();
    }
}
