using Veyra.Core;

namespace Veyra.Events;

public static partial class HubWorld
{
    /// <summary>The player has bought an item for a room. Comes before it is confirmed.</summary>
    public struct EnvironmentItemPurchased
    {
        public HubWorldEnvironments environment;
        public int itemCategoryIndex;
        public string itemId;
    }
}
