using Newtonsoft.Json.Linq;
using Veyra.Core;

namespace Veyra.Server;

/// <summary>For cloud functions that may be run twice without harm, because the server knows a repeat.</summary>
public static class CloudFunction
{
    /// <summary>
    /// Runs a function and takes its answer into the record. While the server is out of reach, the player is asked to try again.
    /// </summary>
    /// <returns>The answer's "returnData"; without that, the whole answer.</returns>
    public static async Task<JToken> Run(string name, Dictionary<string, object?>? arguments = null,
        AsyncCall.LoadingScreenType loadingScreen = AsyncCall.LoadingScreenType.UnobtrusiveLoadingIcon)
    {
        var call = SafeServerCall.Create(() => ServerService.User.RunGenericUpdateServerScript(name, arguments));
        return (await call.WithInternetConnectionErrorMessage().WithLoadingScreen(loadingScreen).Execute()).Result;
    }
}
