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
    public Task<IDisposable> HoldSaves(string _reason) => markLock.Lock(_reason);

    /// <summary>Has the server pay or take something, and store these parts of the record with it: both happen, or neither.</summary>
    /// <param name="_args">Asked before each try.</param>
    /// <param name="_unmark">Takes the mark back if the server refuses. The player is told, and the refusal raised.</param>
    public async Task Pay(string _functionName, Func<Dictionary<string, object?>> _args, string[] _saveKeys, Action _unmark,
        AsyncCall.LoadingScreenType _loadingScreenType = AsyncCall.LoadingScreenType.UnobtrusiveLoadingIcon)
    {
        try { await AsyncCall.TrySaveProgress(PayAndSave, _loadingScreenType); }
        catch
        {
            _unmark();
            TellOfRefusal().Forget();
            throw;
        }

        async Task PayAndSave()
        {
            await RaiseVersions(_saveKeys, default);
            var parts = Snapshots(_saveKeys);
            var args = _args();
            foreach (var (key, part) in parts) args[key] = part;
            await RunGenericUpdateServerScript(_functionName, args);
            foreach (var (key, part) in parts) Store.UpdateDataCache(StorageOf(key), key, part, _functionName, true);
        }
    }

    /// <summary>Once a transition is over: the screen that it brings would hide the popup.</summary>
    static async Task TellOfRefusal()
    {
        await Wait.While(static () => Service.Get<ILoadingTransitionService>().IsCovering);
        await AsyncCall.Tell("Payment_Refused");
    }
}
