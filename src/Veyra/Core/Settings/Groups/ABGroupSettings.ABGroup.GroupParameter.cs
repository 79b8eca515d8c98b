namespace Veyra.Core;

public sealed partial class ABGroupSettings
{
    public sealed partial class ABGroup
    {
        /// <summary>A remote value that the group gets.</summary>
        public struct GroupParameter
        {
            public string Key, Value;
        }
    }
}
