using Engine;
using Larkspur.RemoteAssets;

namespace Veyra.Framework;

/// <summary>Fetches what the game needs before it starts.</summary>
public sealed class VeyraRemoteAssetsService : RemoteAssetService
{
    const float SecondsUntilRetry = 2;

    /// <summary>There is no popup to ask with yet, so after a pause it tries again by itself.</summary>
    protected override async Task ShowDownloadFailedPopup()
    {
        EngineLog.Warning($"The content could not be downloaded. Trying again in {SecondsUntilRetry} seconds.");
        await Wait.UnscaledSeconds(SecondsUntilRetry);
    }
}
