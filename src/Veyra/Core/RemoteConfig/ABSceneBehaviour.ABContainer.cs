namespace Veyra.Core;

public sealed partial class ABSceneBehaviour
{
    /// <summary>One of the things that can be shown.</summary>
    public sealed class ABContainer
    {
        /// <summary>For authors.</summary>
        public string Name = "";

        /// <summary>The remote value that chooses it; empty for what shows when no other does.</summary>
        public string ABValue = "";

        public AuthoredEvent onActive = new(), onInactive = new();

        /// <summary>On while it is chosen, off while it isn't.</summary>
        public SceneObject?[] activeSceneObjects = [];

        internal void Apply(bool _isChosen)
        {
            (_isChosen ? onActive : onInactive).Invoke();
            foreach (var shown in activeSceneObjects) shown.OrNull()?.SetActive(_isChosen);
        }
    }
}
