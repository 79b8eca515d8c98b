namespace Veyra.Core;

public sealed partial class ProgressionEventSettings
{
    /// <summary>Something for a room that a tier of a live event gives.</summary>
    public struct EventDecoration
    {
        public HubWorldEnvironments enviromentType;
        public int environmentIndex;
        public int decorationSlotID;
        public int decorationHash;
    }
}
