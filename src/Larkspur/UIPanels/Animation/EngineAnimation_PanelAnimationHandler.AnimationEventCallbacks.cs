using Engine;

namespace Larkspur.UIPanels;

public partial class EngineAnimation_PanelAnimationHandler
{
    /// <summary>Hears the ends of the animator's clips.</summary>
    public sealed class AnimationEventCallbacks : Component
    {
        public event Action? OnClipFinished;

        public void ClipFinished() => OnClipFinished?.Invoke();
    }
}
