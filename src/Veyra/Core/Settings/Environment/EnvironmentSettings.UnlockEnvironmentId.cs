namespace Veyra.Core;

public sealed partial class EnvironmentSettings
{
    public struct UnlockEnvironmentId
    {
        public string EnvironmentId;
        public int Chapter;
    }
}
