using Larkspur.Localisation;

namespace Veyra.Core;

public sealed partial class EnvironmentSettings
{
    public struct RoomSettings
    {
        public HubWorldEnvironments EnvironmentType;
        public int EnvironmentID;
        public LocID Name;
    }
}
