using Veyra.Core;

namespace Veyra.Events;

public static partial class HubWorld
{
    /// <summary>The player looks at another item for a slot of a room.</summary>
    public struct ChangeEnvironmentItem
    {
        public HubWorldEnvironments environment;

        /// <summary>The room's slot.</summary>
        public int itemCategoryIndex;

        /// <summary>The item's place in its category.</summary>
        public int itemIndex;

        public string itemId;
        public bool playEquipAnimation;
    }
}
