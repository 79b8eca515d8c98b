using System.Text;
using Engine;

namespace Larkspur.GameFramework;

// What the log gets to know: which services were found, and what waits for what.
public sealed partial class ServiceProvider
{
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

    /// <summary>Each service with, below it, what it depends on, and so on down.</summary>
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
}
