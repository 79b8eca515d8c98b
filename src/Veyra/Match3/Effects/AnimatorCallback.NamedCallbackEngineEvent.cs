namespace Veyra.Match3;

partial class AnimatorCallback
{
    /// <summary>What content runs at a moment with a name.</summary>
    public sealed class NamedCallbackEngineEvent
    {
        public string name = "";
        public AuthoredEvent callback = new();
    }
}
