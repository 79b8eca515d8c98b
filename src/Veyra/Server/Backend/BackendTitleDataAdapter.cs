using Backend.Transport;
using Newtonsoft.Json.Linq;
using Version = Larkspur.Server.Version;

namespace Veyra.Server;

/// <summary>Reads what the server tells all players alike. Keys that change with the game's version look like "1_ServerSettings".</summary>
public sealed class BackendTitleDataAdapter(BackendServerAdapter serverAdapter) : ITitleDataInterface
{
    static readonly string[] VersionedTitleDataKeys = ["ServerSettings", "GlobalNotifications"];

    public async Task<JToken> LoadAsync(string _key, Version _version, CancellationToken _cancellationToken, bool _nonVersioned) =>
        Wire.Parse(await LoadRawAsync(_key, _version, _cancellationToken, _nonVersioned));

    /// <exception cref="KeyNotFoundException">The server has no such key.</exception>
    public async Task<string> LoadRawAsync(string _key, Version _version, CancellationToken _cancellationToken, bool _nonVersioned)
    {
        await serverAdapter.VerifyLoggedIn();
        string key = _nonVersioned ? _key : Versioned(_key, _version);
        return BackendServerAdapter.Verified(await BackendServerAdapter.ClientAPI.GetTitleDataAsync(key)).Data[key];
    }

    public List<string> GetAllLoadKeys(Version _version) => [.. VersionedTitleDataKeys.Select(key => Versioned(key, _version))];

    static string Versioned(string _key, Version _version) =>
        $"{(_version.VersionNumber != 0 ? _version : BackendServerAdapter.BackendVersion.TitleDataVersion)}_{_key}";
}
