namespace Larkspur.Environment;

public sealed partial class EnvironmentSettings
{
    public sealed class BuildEnvironmentValue
    {
        public string key = "";
        public string value = "";
    }
}
