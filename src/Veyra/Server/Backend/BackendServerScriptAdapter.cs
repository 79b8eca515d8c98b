using Backend.Client;
using Larkspur.Events;
using Larkspur.Versioning;
using Newtonsoft.Json.Linq;
using Veyra.Events;
using static Veyra.Server.BackendServerAdapter;
using Version = Larkspur.Server.Version;

namespace Veyra.Server;

/// <summary>Runs cloud functions, one at a time and never during a save.</summary>
public sealed class BackendServerScriptAdapter(BackendServerAdapter serverAdapter) : IServerScriptInterface
{
    /// <exception cref="BackendAPIException">The call failed.</exception>
    /// <exception cref="CloudFunctionException">The function refused.</exception>
    public async Task<JObject> ExecuteFunctionAsync(string functionName, Dictionary<string, object?>? args, Version version,
        CancellationToken cancellationToken, bool allowTelemetry)
    {
        await serverAdapter.VerifyLoggedIn();
        using var turn = await UpdateBackendDataLock.Lock($"Execute function '{functionName}'");
        args ??= [];
        if (ExtraHours != 0) args["overrideExtraHours"] = ExtraHours;
        args["serverSettingsVersion"] = serverAdapter.ServerSettingsVersion;
        if (functionName.Split('-') is not [var prefix and ("Standard" or "Entity"), var name])
        {
            throw new InvalidOperationException(
                $"Invalid function name '{functionName}', must be prefixed with execution type ('Standard' or 'Entity')");
        }

        uint revision = (version.VersionNumber != 0 ? version : BackendVersion.CloudScriptVersion).VersionNumber;
        bool recordAsEvent = allowTelemetry && (CurrentBundleVersion.IsDebugBuild || Logging.SendCloudscriptPlaystreamEvents);
        var request = new FunctionRequest(name, JObject.FromObject(args), revision, recordAsEvent);
        var answer = await (prefix == "Entity"
            ? BackendServerAdapter.CloudScriptAPI.RunFunctionAsync(request)
            : BackendServerAdapter.ClientAPI.RunFunctionAsync(request));
        if (answer.Result is not { Error: null }) EventManager.Fire(this, new CloudscriptErrorEvent());

        var result = Verified(answer);
        if (result.Error is { } refusal)
        {
            var error = new CloudFunctionException(refusal);
            EngineLog.Error(error.Message);
            throw error;
        }
        return result.ReturnValue as JObject ?? throw new InvalidOperationException($"'{functionName}' didn't answer with an object");
    }
}

/// <summary>A cloud function refused, and changed nothing.</summary>
public sealed class CloudFunctionException(ScriptError error) : InvalidOperationException($"{error.Message}\n{error.StackTrace}")
{
    /// <summary>The reason's name, such as "NotEnoughCurrency".</summary>
    public string Reason { get; } = error.Message;
}
