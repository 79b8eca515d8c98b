using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Newtonsoft.Json.Linq;
using Veyra.Core;

namespace Veyra.Server;

// Payments whose only trace in the record is a mark that the game writes: how far the story has been paid for, or which answer was bought.
// If it were saved separately, there could be a mark without a payment, or a payment without a mark.
public sealed partial class User
{
    readonly MainThreadLock markLock = new();

    /// <summary>
    /// Blocks other saves of the story and the generic data until it is disposed. Hold it from before the mark is set until
    /// <see cref="Pay"/> has finished, so that no other save can store the mark early, or overwrite it with an older copy.
    /// </summary>
    public Task<IDisposable> HoldSaves(string reason) => markLock.Lock(reason);

    /// <summary>Makes the server pay or charge something, and store these parts of the record with it: both happen, or neither.</summary>
    /// <param name="makeArgs">Called before each attempt.</param>
    /// <param name="unmark">Removes the mark if the server refuses. The player is told, and the refusal is thrown.</param>
    public async Task Pay(string functionName, Func<Dictionary<string, object?>> makeArgs, string[] saveKeys, Action unmark,
        AsyncCall.LoadingScreenType loadingScreenType = AsyncCall.LoadingScreenType.UnobtrusiveLoadingIcon)
    {
        try { await AsyncCall.TrySaveProgress(PayAndSave, loadingScreenType); }
        catch
        {
            unmark();
            TellOfRefusal().Forget();
            throw;
        }

        async Task PayAndSave()
        {
            await RaiseVersions(saveKeys, default);
            var parts = Snapshots(saveKeys);
            var args = makeArgs();
            foreach (var (key, part) in parts) args[key] = part;
            await RunGenericUpdateServerScript(functionName, args);
            foreach (var (key, part) in parts) Store.UpdateDataCache(StorageOf(key), key, part, functionName, true);
        }
    }

    /// <summary>Waits for a transition to end: the screen that it leads to would hide the popup.</summary>
    static async Task TellOfRefusal()
    {
        await Wait.While(static () => Service.Get<ILoadingTransitionService>().IsCovering);
        await AsyncCall.Tell("Payment_Refused");
    }
}
