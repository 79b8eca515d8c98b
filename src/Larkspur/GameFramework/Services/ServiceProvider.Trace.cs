using Engine;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Larkspur.GameFramework;

// A time line of the start-up for the tracing viewer of Chromium.
public sealed partial class ServiceProvider
{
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
            // The time line is for whoever measures the start-up; the game can do without it.
            EngineLog.Error($"ServiceProvider@ The start-up trace could not be written to {path}: {error.Message}");
        }
        essentialsLoadingServices.ChromeTraceEvents.Clear();
        finalLoadingServices.ChromeTraceEvents.Clear();
    }
}
