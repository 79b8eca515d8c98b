namespace Veyra.Core;

public sealed partial class GoalSettings
{
    public struct GoalGenerator
    {
        /// <summary>Where the generator lies within the content.</summary>
        public string Address;

        public GoalGeneratorSettings Settings;
    }
}
