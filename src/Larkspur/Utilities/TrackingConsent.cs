using System.Collections;
using Engine;

namespace Larkspur.Utilities;

/// <summary>
/// Asks the player once whether the game may track them, stores the answer and reports it to everybody who is waiting for it.
/// </summary>
public sealed class TrackingConsent : SceneSingleton<TrackingConsent>
{
    public sealed class ConfirmationDialogInterface : SerialisableInterface<IConfirmationDialog>;
    public sealed class KeyedDataInterface : SerialisableInterface<IKeyedData>;

    const string RESULT_PREF_KEY = "LK_PRIV_CONSENT_RESULT";

    readonly List<Action<ConsentState>> onStateRecieved = [];
    bool isRunning;

    [Authored] ConfirmationDialogInterface inGamePrompt = new();
    [Authored] KeyedDataInterface keyedDataContainer = new();

    /// <summary>Where the answer is stored: in the device's preferences, unless another store is set.</summary>
    public IKeyedData KeyedData
    {
        get => keyedDataContainer.Interface ?? KeyedDevicePrefs.Instance;
        set => keyedDataContainer.Interface = value;
    }

    ConsentState State => (ConsentState)KeyedData.ReadKeyedInt(RESULT_PREF_KEY);

    /// <summary>Reports the answer, immediately or once the player has given it.</summary>
    public void PollTrackingConsent(Action<ConsentState>? _onStateDetermined)
    {
        if (!isRunning && State is var known and not ConsentState.Unknown)
        {
            _onStateDetermined?.Invoke(known);
            return;
        }
        if (_onStateDetermined != null) onStateRecieved.Add(_onStateDetermined);
        if (isRunning) return;
        if (!IsActiveAndEnabled)
        {
            EngineLog.Error("TrackingConsent is unable to wait for the consent state, as this object is disabled", this);
            return;
        }
        Ask();
    }

    public void ConfirmTracking() => KeyedData.WriteKey(RESULT_PREF_KEY, (int)ConsentState.Authorized);

    public void DeclineTracking() => KeyedData.WriteKey(RESULT_PREF_KEY, (int)ConsentState.Denied);

    protected override void OnEnable()
    {
        if (onStateRecieved.Count > 0) Ask();
    }

    protected override void OnDisable() => isRunning = false;

    void Ask()
    {
        isRunning = true;
        StartRoutine(DetermineConsent_CR());
    }

    IEnumerator DetermineConsent_CR()
    {
        try
        {
            RequestConsent();
            while (State == ConsentState.Unknown) yield return null;
            // Callbacks may fail or poll again: each is called only once, and none that is added meanwhile gets lost.
            while (onStateRecieved.Count > 0)
            {
                var told = onStateRecieved[0];
                onStateRecieved.RemoveAt(0);
                try { told(State); }
                catch (Exception failure) { EngineLog.Exception(failure, this); }
            }
        }
        finally { isRunning = false; }      // if the dialog failed, the next poll shows it again
    }

    void RequestConsent()
    {
        if (inGamePrompt.Interface is { } dialog && dialog.ShowDialog(ConfirmTracking, DeclineTracking)) return;
        EngineLog.Error("TrackingConsent is unable to request tracking permission from the player. Assuming denied", this);
        DeclineTracking();
    }
}

/// <summary>The player's answer to whether the game may track them for advertising. Stored as its number.</summary>
public enum ConsentState { Unknown = 0, Restricted = 1, Denied = 2, Authorized = 3 }

public interface IConfirmationDialog
{
    /// <summary>Asks the player; false when the question can't be shown.</summary>
    bool ShowDialog(Action _onConfirm, Action _onDecline);
}
