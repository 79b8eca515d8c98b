using System.Text;
using Engine;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Larkspur.GameFramework;

// What the loading screen shows.
public sealed partial class ServiceProvider
{
#if DEBUG
    bool ShowFinalLoadingMessages => gameSettings.ShowFinalLoadingMessagesOnDev;
#else
    bool ShowFinalLoadingMessages => gameSettings.ShowFinalLoadingMessagesOnProd;
#endif

    /// <summary>The messages of all services that are starting, one per line, or only the one that must be shown alone.</summary>
    public static string LoadingServicesMessage
    {
        get
        {
            if (Instance is not { } provider) return "";
            bool showFinal = provider.ShowFinalLoadingMessages;
            var message = new StringBuilder();
            string? alone = AppendServiceMessages(message, showFinal, provider.essentialsLoadingServices.Services,
                static s => s.EssentialsLoadingMessage);
            if (string.IsNullOrEmpty(alone))
                alone = AppendServiceMessages(
                    message, showFinal, provider.finalLoadingServices.Services, static s => s.FinalLoadingMessage);
            if (!string.IsNullOrEmpty(alone)) return alone;
            return showFinal ? "" : message.ToString();
        }
    }

    /// <summary>The fraction of services that have finished their essentials, from 0 to 1.</summary>
    public static float PercentServicesLoaded =>
        Instance is { services.Count: > 0 } provider ? (float)provider.initCompleteServices.Count / provider.services.Count : 0;

    /// <summary>The mean progress of the services that drive the loading screen, from 0 to 1.</summary>
    public static float PercentLoaded
    {
        get
        {
            if (Instance is not { } provider) return 0;
            float sum = 0;
            int count = 0;
            foreach (var service in provider.services)
            {
                if (service is not ILoadingScreenService screen) continue;
                count++;
                if (provider.initCompleteServices.Contains(service)) sum += 1;
                else if (provider.essentialsLoadingServices.ContainsService(service)) sum += screen.PercentComplete;
            }
            return count == 0 ? 0 : sum / count;
        }
    }

    /// <returns>The message that must be shown alone, if there is one.</returns>
    static string? AppendServiceMessages(StringBuilder message, bool showFinalLoadingMessages, IEnumerable<IService> services,
        Func<IServiceLoadingMessage, string?> getLoadingMessage)
    {
        foreach (var service in services)
        {
            if (showFinalLoadingMessages && service is ILoadingScreenService screen) return screen.LoadingScreenMessage;
            if (service is not IServiceLoadingMessage speaking || getLoadingMessage(speaking) is not { } text
                || string.IsNullOrWhiteSpace(text))
                continue;
            if (text[0] == '!') return text[1..];
            message.Append(text).Append('\n');
        }
        return null;
    }

    // Logging which services were found, and what waits for what.

    void ThrowCircularDependencyError(List<InitServiceData> pending)
    {
        string message = $"ServiceProvider@ Circular dependency detected. Unable to initialise services: {string.Join(", ", pending)}";
        foreach (var record in pending)
        {
            var missing = record.Dependencies.Where(d => !IsSatisfied(d)).Select(d => d.Name).ToList();
            message += $"\n{record} is waiting on {(missing.Count > 0 ? string.Join(", ", missing) : "NONE")}";
        }
        EngineLog.Error(message);
        throw new InvalidOperationException(message);
    }

    void LogServices(InitServiceData[] records)
    {
        string tree = DependencyTree(initServiceTypes ?? serviceTypeSearcher.FindServiceTypes(includeTestServices));
        EngineLog.Info($"ServiceProvider@ Found {records.Length} service types (from {AllGameTypes.Count} found game types)\n{tree}");
        var assemblies = records.GroupBy(r => r.ServiceType.Assembly).ToList();
        var lists = assemblies.Select(a => $"{a.Key.GetName().Name} ({a.Count()})\n{string.Concat(a.Select(r => $"\t{r}\n"))}\n");
        EngineLog.Info($"ServiceProvider@ {assemblies.Count} assemblies found with service types:\n{string.Concat(lists)}");
    }

    /// <summary>Each service with its dependencies below it, recursively.</summary>
    static string DependencyTree(IEnumerable<Type> types)
    {
        var text = new StringBuilder();
        var chain = new List<Type>();
        void Print(Type type)
        {
            text.Append('\n').Append('\t', chain.Count).Append(chain.Count > 0 ? "-" : "").Append(type.Name);
            if (chain.Contains(type)) { text.Append(" # CIRCULAR DEPENDENCY"); return; }
            chain.Add(type);
            foreach (var dependency in InitServiceData.GetServiceDependencies(type)) Print(dependency);
            chain.RemoveAt(chain.Count - 1);
        }
        foreach (var type in types) Print(type);
        return text.ToString().Trim();
    }

    // A timeline of the start-up for Chromium's trace viewer.

    void OutputChromeTraceJsonDump()
    {
        if (!gameSettings.OutputChromeTraceJsonDump) return;
        foreach (var final in finalLoadingServices.ChromeTraceEvents) final["name"] = $"{final["name"]} - FINAL";
        string json = new JObject
        {
            ["meta_user"] = "Larkspur",
            ["meta_cpu_count"] = System.Environment.ProcessorCount,
            ["traceEvents"] = new JArray(essentialsLoadingServices.ChromeTraceEvents.Concat(finalLoadingServices.ChromeTraceEvents)),
        }.ToString(Formatting.None);
        EngineLog.Info($"ServiceProvider@ Chrome trace JSON dump:\n{json}");
        string path = AppFolders.Data + "/chrome-trace.json";
        try
        {
            File.WriteAllText(path, json);
            EngineLog.Info($"ServiceProvider@ Wrote chrome trace JSON dump to: {path}");
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // The timeline only serves to measure the start-up; the game can do without it.
            EngineLog.Error($"ServiceProvider@ The start-up trace could not be written to {path}: {error.Message}");
        }
        essentialsLoadingServices.ChromeTraceEvents.Clear();
        finalLoadingServices.ChromeTraceEvents.Clear();
    }
}
