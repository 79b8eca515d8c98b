using Larkspur.Utilities;

namespace Veyra.Core;

public sealed partial class ProgressionEventSettings
{
    /// <summary>The scene that a tier tells, if any.</summary>
    public sealed class NarrativeSceneInfo
    {
        public AddressablePathReference? NarrativeScene;
    }
}
