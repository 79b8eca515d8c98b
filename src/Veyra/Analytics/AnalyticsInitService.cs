using Larkspur.GameFramework;

namespace Veyra.Analytics;

/// <summary>Services that log analytics while the game starts depend on this.</summary>
public interface IAnalyticsInitService : IService;

/// <summary>Begins a session in the analytics file, and makes sure that its last lines are written.</summary>
public sealed class AnalyticsInitService : IAnalyticsInitService, IServiceStandard
{
    static AnalyticsInitService()
    {
        AppDomain.CurrentDomain.ProcessExit += (_, _) => AnalyticsManager.Flush();
        AppDomain.CurrentDomain.UnhandledException += (_, crash) =>
        {
            if (crash.ExceptionObject is Exception error) AnalyticsManager.ReportException(error);
            AnalyticsManager.Flush();
        };
    }

    public void InitEssentials() =>
        AnalyticsManager.LogEvent("sessionStart", new { userId = AnalyticsManager.UserId, platform = Device.Platform });

    public void InitFinal() { }
}
