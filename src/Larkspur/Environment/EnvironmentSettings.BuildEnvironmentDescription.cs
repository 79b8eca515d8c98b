namespace Larkspur.Environment;

public sealed partial class EnvironmentSettings
{
    /// <summary>An environment as its file writes it.</summary>
    public sealed class BuildEnvironmentDescription
    {
        public string name = "";
        public List<BuildEnvironmentValue> variables = [];
    }
}
