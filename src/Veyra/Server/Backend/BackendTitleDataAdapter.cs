using Backend.Transport;
using Newtonsoft.Json.Linq;
using Version = Larkspur.Server.Version;

namespace Veyra.Server;

/// <summary>Reads data that is the same for all players. Keys that depend on the game's version look like "1_ServerSettings".</summary>
public sealed class BackendTitleDataAdapter(BackendServerAdapter serverAdapter) : ITitleDataInterface
{
    static readonly string[] VersionedTitleDataKeys = ["ServerSettings", "GlobalNotifications"];

    public async Task<JToken> LoadAsync(string key, Version version, CancellationToken cancellationToken, bool nonVersioned) =>
        Wire.Parse(await LoadRawAsync(key, version, cancellationToken, nonVersioned));

    /// <exception cref="KeyNotFoundException">The server has no such key.</exception>
    public async Task<string> LoadRawAsync(string name, Version version, CancellationToken cancellationToken, bool nonVersioned)
    {
        await serverAdapter.VerifyLoggedIn();
        string key = nonVersioned ? name : Versioned(name, version);
        return BackendServerAdapter.Verified(await BackendServerAdapter.ClientAPI.GetTitleDataAsync(key)).Data[key];
    }

    public List<string> GetAllLoadKeys(Version version) => [.. VersionedTitleDataKeys.Select(key => Versioned(key, version))];

    static string Versioned(string key, Version version) =>
        $"{(version.VersionNumber != 0 ? version : BackendServerAdapter.BackendVersion.TitleDataVersion)}_{key}";
}
