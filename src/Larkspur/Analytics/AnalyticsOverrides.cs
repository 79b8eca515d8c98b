using Larkspur.Utilities;

namespace Larkspur.Analytics;

/// <summary>How the analytics behave on this device.</summary>
[ScriptableSingleton("Larkspur/Analytics/AnalyticsOverrides", CreateDefaultAsset = true, DuplicateAsset = true)]
public sealed class AnalyticsOverrides : ScriptableSingleton<AnalyticsOverrides>
{
    /// <summary>Tells the log of every event that was sent.</summary>
    public bool logSuccessfulAnalyticsEvents;
}
