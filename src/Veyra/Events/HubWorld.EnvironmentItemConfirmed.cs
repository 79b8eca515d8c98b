using Veyra.Core;

namespace Veyra.Events;

public static partial class HubWorld
{
    /// <summary>The player has decided on an item for a slot of a room.</summary>
    public struct EnvironmentItemConfirmed
    {
        public HubWorldEnvironments environment;
        public int itemCategoryIndex;
        public string itemId;
    }
}
