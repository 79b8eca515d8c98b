using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>Lets a remote value choose what a template shows, for A/B tests.</summary>
public sealed class ABSceneBehaviour : Component
{
    [Authored] EventType eventType;

    /// <summary>The key of the remote value that chooses.</summary>
    [Authored] string ABConfigVar = "";

    [Authored] List<ABContainer> ABStates = [];

    protected override void Awake() => TriggerContainer(EventType.WhenWoken);

    protected override void Start() => TriggerContainer(EventType.WhenStarted);

    protected override void OnEnable() => TriggerContainer(EventType.WhenEnabled);

    void TriggerContainer(EventType triggerType)
    {
        if (triggerType != eventType) return;
        string wanted = Service.TryGet<IRemoteConfigService>()?.ConfigValues.GetValueOrDefault(ABConfigVar).StringValue ?? "";
        var chosen = ABStates.FindAll(state => string.Equals(state.ABValue, wanted, StringComparison.InvariantCultureIgnoreCase));
        // Everything is switched off first: states may share objects.
        foreach (var state in ABStates)
            if (!chosen.Contains(state)) state.Apply(false);
        if (chosen.Count == 0) chosen = ABStates.FindAll(state => state.ABValue.Length == 0);
        foreach (var state in chosen) state.Apply(true);
    }

    /// <summary>One of the variants that can be shown.</summary>
    public sealed class ABContainer
    {
        /// <summary>For authors.</summary>
        public string Name = "";

        /// <summary>The remote value that selects it; empty for the default.</summary>
        public string ABValue = "";

        public AuthoredEvent onActive = new(), onInactive = new();

        /// <summary>On while it is chosen, off while it isn't.</summary>
        public SceneObject?[] activeSceneObjects = [];

        internal void Apply(bool isChosen)
        {
            (isChosen ? onActive : onInactive).Invoke();
            foreach (var shown in activeSceneObjects) shown.OrNull()?.SetActive(isChosen);
        }
    }

    /// <summary>When the choice is made.</summary>
    public enum EventType { WhenWoken = 0, WhenStarted = 1, WhenEnabled = 2 }
}
