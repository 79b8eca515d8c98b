using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>Lets a template show one thing or another by a remote value, so that both can be tried on players.</summary>
public sealed partial class ABSceneBehaviour : Component
{
    [Authored] EventType eventType;

    /// <summary>The key of the remote value that chooses.</summary>
    [Authored] string ABConfigVar = "";

    [Authored] List<ABContainer> ABStates = [];

    protected override void Awake() => TriggerContainer(EventType.WhenWoken);

    protected override void Start() => TriggerContainer(EventType.WhenStarted);

    protected override void OnEnable() => TriggerContainer(EventType.WhenEnabled);

    void TriggerContainer(EventType _triggerType)
    {
        if (_triggerType != eventType) return;
        string wanted = Service.TryGet<IRemoteConfigService>()?.ConfigValues.GetValueOrDefault(ABConfigVar).StringValue ?? "";
        var chosen = ABStates.FindAll(state => string.Equals(state.ABValue, wanted, StringComparison.InvariantCultureIgnoreCase));
        // Everything is switched off first: states may share objects.
        foreach (var state in ABStates)
            if (!chosen.Contains(state)) state.Apply(false);
        if (chosen.Count == 0) chosen = ABStates.FindAll(state => state.ABValue.Length == 0);
        foreach (var state in chosen) state.Apply(true);
    }
}
