using Larkspur.Analytics;
using Larkspur.GameFramework;
using Larkspur.Logging;

namespace Veyra.Core;

public static class LoggingSettings
{
    /// <summary>Reduces the log to what players need, for devices with little memory and for released games.</summary>
    public static void DisableVerboseLogging()
    {
        if (AnalyticsOverrides.Instance is { } analytics) analytics.logSuccessfulAnalyticsEvents = false;
        Log.LogLevel = Log.Severity.Info;
        if (GameFrameworkBootstrapper.Instance.OrNull()?.GameSettings is not { } settings) return;
        settings.FrameworkBootstrapperLogging = LogLevel.None;
        settings.FSMVerboseLogging = false;
        GameFSM.FSM.SetLogLevel(LogLevel.None);
    }
}
