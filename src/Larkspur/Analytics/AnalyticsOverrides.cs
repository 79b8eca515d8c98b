using Larkspur.Utilities;

namespace Larkspur.Analytics;

/// <summary>How analytics behave on this device.</summary>
[ScriptableSingleton("Larkspur/Analytics/AnalyticsOverrides", CreateDefaultAsset = true, DuplicateAsset = true)]
public sealed class AnalyticsOverrides : ScriptableSingleton<AnalyticsOverrides>
{
    /// <summary>Logs every event that was sent.</summary>
    public bool logSuccessfulAnalyticsEvents;
}
