using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Events;

namespace Veyra.Analytics;

/// <summary>Whoever fires events that analytics should hear of while the game starts depends on this.</summary>
public interface IAnalyticsListenerService : IService;

/// <summary>Turns what happens in the game into lines of the analytics file.</summary>
[DependsOn(typeof(IAnalyticsInitService))]
public sealed class AnalyticsListenerService : IAnalyticsListenerService, IServiceStandard
{
    public void InitEssentials()
    {
        On<AdOpenedEvent>("adEvent", e => new { status = "OPENED", adType = e.AdType, placement = e.AdPlacement });
    }

    public void InitFinal() { }

    static void On<TEvent>(string _name, Func<TEvent, object?> _fields) where TEvent : struct =>
        EventManager.Listen<TEvent>((_, record) => AnalyticsManager.LogEvent(_name, _fields(record)));
}
