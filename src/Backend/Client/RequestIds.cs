using Backend.Transport;
using Newtonsoft.Json.Linq;

namespace Backend.Client;

/// <summary>
/// Gives each call a random id, and the retry of a failed call the same id again: the server may have carried out the first one,
/// and knows the second by its id.
/// </summary>
sealed class RequestIds
{
    /// <summary>These change between two attempts at the same thing.</summary>
    static readonly string[] restless = ["coreData", "LivesData", "customizationData", "Narrative", "GenericData.json"];

    readonly Dictionary<string, string> unanswered = [];

    /// <param name="Call">Name and arguments; null for a call that may safely be carried out twice.</param>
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
