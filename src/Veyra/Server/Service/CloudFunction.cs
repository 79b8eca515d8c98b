using Newtonsoft.Json.Linq;
using Veyra.Core;

namespace Veyra.Server;

/// <summary>For cloud functions that can safely run twice, because the server recognises a repeat.</summary>
public static class CloudFunction
{
    /// <summary>
    /// Runs a function and applies its answer to the record. While the server can't be reached, the player is asked to retry.
    /// </summary>
    /// <returns>The answer's "returnData"; without that, the whole answer.</returns>
    public static async Task<JToken> Run(string name, Dictionary<string, object?>? arguments = null,
        AsyncCall.LoadingScreenType loadingScreen = AsyncCall.LoadingScreenType.UnobtrusiveLoadingIcon)
    {
        var call = SafeServerCall.Create(() => ServerService.User.RunGenericUpdateServerScript(name, arguments));
        return (await call.WithInternetConnectionErrorMessage().WithLoadingScreen(loadingScreen).Execute()).Result;
    }
}
