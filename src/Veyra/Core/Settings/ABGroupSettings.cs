namespace Veyra.Core;

/// <summary>Groups of players who get different remote values, for A/B tests.</summary>
public sealed class ABGroupSettings
{
    public List<ABGroup> ABGroups = [];

    public sealed class ABGroup
    {
        public string Name = "";
        public List<GroupParameter> Parameters = [];

        /// <summary>A remote value that the group gets.</summary>
        public struct GroupParameter
        {
            public string Key, Value;
        }
    }
}

/// <summary>Empty, but servers still send it.</summary>
public sealed class ABSettings;
