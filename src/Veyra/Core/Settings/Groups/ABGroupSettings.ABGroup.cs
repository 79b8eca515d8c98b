namespace Veyra.Core;

public sealed partial class ABGroupSettings
{
    public sealed partial class ABGroup
    {
        public string Name = "";
        public List<GroupParameter> Parameters = [];
    }
}
