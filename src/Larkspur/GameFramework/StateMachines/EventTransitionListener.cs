using Engine;
using Larkspur.Events;

namespace Larkspur.GameFramework;

/// <summary>Changes a machine's state when a record is fired while the source state is active.</summary>
sealed class EventTransitionListener<EventType>(StateMachine machine, BaseState target) where EventType : struct
{
    long lastBefore;

    public void Listen()
    {
        lastBefore = EventManager<EventType>.LastDelivery;
        EventManager.Listen<EventType>(Hear);
    }

    public void StopListening() => EventManager.RemoveListener<EventType>(Hear);

    void Hear(object sender, EventType record)
    {
        // The bus hands the record that is just being delivered to new listeners as well: the one that led to the source state.
        if (EventManager<EventType>.Delivery <= lastBefore) return;
        machine.ChangeStateAsync(target, record, eventTrigger: true).Forget();
    }
}
