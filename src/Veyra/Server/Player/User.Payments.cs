using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Newtonsoft.Json.Linq;
using Veyra.Core;

namespace Veyra.Server;

// Payments whose only trace in the record is the game's to write: how far the story has been paid for, or which answer was bought.
// Stored on its own, that mark could be there without the payment, or the payment without the mark.
public sealed partial class User
{
    readonly MainThreadLock markLock = new();

    /// <summary>
    /// Lets no other save of the story or the generic data begin until it is disposed. Hold it from before the mark is set until
    /// <see cref="Pay"/> has ended: no other save may bring the mark earlier, or take it back with a copy from before.
    /// </summary>
    public Task<IDisposable> HoldSaves(string reason) => markLock.Lock(reason);

    /// <summary>Has the server pay or take something, and store these parts of the record with it: both happen, or neither.</summary>
    /// <param name="makeArgs">Asked before each try.</param>
    /// <param name="unmark">Takes the mark back if the server refuses. The player is told, and the refusal raised.</param>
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

    /// <summary>Once a transition is over: the screen that it brings would hide the popup.</summary>
    static async Task TellOfRefusal()
    {
        await Wait.While(static () => Service.Get<ILoadingTransitionService>().IsCovering);
        await AsyncCall.Tell("Payment_Refused");
    }
}
