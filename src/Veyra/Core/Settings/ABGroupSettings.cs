namespace Veyra.Core;

/// <summary>Groups of players who get other remote values, to see what works better.</summary>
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

/// <summary>Holds nothing; servers send it all the same.</summary>
public sealed class ABSettings;
