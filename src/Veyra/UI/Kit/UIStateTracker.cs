using Larkspur.Logging;

namespace Veyra.UI;

/// <summary>Named locks that keep buttons on several screens from starting a second change while one is in progress.</summary>
public static class UIStateTracker
{
    const int LockMilliseconds = 2000;

    /// <summary>Each active lock has its own token, so that an old one that ends late can't release a newer one.</summary>
    static readonly Dictionary<string, object> locks = [];

    [ProgramLoad]
    static void UnlockAll() => locks.Clear();

    public static bool IsLockedUIState(string stateID) => locks.ContainsKey(stateID);

    /// <summary>A lock releases itself after two seconds.</summary>
    public static void SetLockedUIState(string stateID, bool locked)
    {
        if (locked) LockUIStateUntil(stateID, Wait.Milliseconds(LockMilliseconds).AsTask());
        else locks.Remove(stateID);
    }

    public static void LockUIStateUntil(string stateID, Task untilTask) => Hold(stateID, untilTask).Forget();

    /// <summary>Cancels presses in progress.</summary>
    public static void CancelButtonPresses()
    {
        if (!InterfaceInput.Enabled) return;
        InterfaceInput.Enabled = false;
        InterfaceInput.Enabled = true;
    }

    static async Task Hold(string stateID, Task until)
    {
        if (IsLockedUIState(stateID)) Log.Error("UI state already locked, unlocking");
        var token = locks[stateID] = new object();
        try { await until; }
        finally
        {
            if (locks.GetValueOrDefault(stateID) == token) locks.Remove(stateID);
        }
    }
}
