using Engine;

namespace Larkspur.Utilities;

/// <summary>Checks whether this device is on the configured list of test devices.</summary>
public static class DebugAdID
{
    /// <summary>The URL of the list; its path ends in "/Config/debugIDs.json". If empty, no list is requested.</summary>
    public static string Url { get; set; } = "";

    public static bool IsDebugUser { get; private set; }

    public static async Task<bool> SearchDebugUser()
    {
        IsDebugUser = false;
        if (Url == "") return false;
        try
        {
            var operation = WebRequest.Get(Url).Send();
            await operation;
            if (!operation.Succeeded) throw new IOException(operation.Error);
            var listed = Newtonsoft.Json.JsonConvert.DeserializeObject<IDClass>(operation.Text)?.identifiers;
            // Never log the identifiers themselves: they identify people's devices.
            EngineLog.Info($"[Ad ID] {listed?.Count ?? 0} devices listed");
            IsDebugUser = listed != null && listed.Contains(Device.Id);
        }
        catch (Exception failure) { EngineLog.Error($"[Debug Lookup] failed to lookup identifer with error {failure}"); }
        return IsDebugUser;
    }
}

/// <summary>A list of identifiers, as read from JSON.</summary>
public sealed class IDClass
{
    public List<string>? identifiers;
}
