using Engine;
using Larkspur.Events;

namespace Larkspur.Tests.Events;

public sealed class EventManagerTests : LarkspurTest
{
    record struct Rang(int Number);

    sealed class Listener : Component
    {
        public int Heard;
        public void OnRang(object sender, Rang rang) => Heard++;
    }

    readonly List<string> calls = [];

    Action<object, Rang> Named(string name, Action? then = null) => (_, _) => { calls.Add(name); then?.Invoke(); };

    string FireTwice()
    {
        EventManager.Fire(this, new Rang(1));
        calls.Add("|");
        EventManager.Fire(this, new Rang(2));
        return string.Concat(calls);
    }

    [Theory]
    [InlineData("A", "ABC|BC")]         // the one that is being called
    [InlineData("B", "AC|AC")]          // one that would have come next
    [InlineData("BC", "A|A")]           // all that would have come
    [InlineData("ABC", "A|")]
    public void A_listener_removed_while_an_event_fires_is_not_called_and_no_other_is_skipped(string removed, string expected)
    {
        var listeners = new Dictionary<char, Action<object, Rang>>();
        listeners['A'] = Named("A", () => { foreach (char name in removed) EventManager.RemoveListener(listeners[name]); });
        listeners['B'] = Named("B");
        listeners['C'] = Named("C");
        foreach (var listener in listeners.Values) EventManager.Listen(listener);
        Assert.Equal(expected, FireTwice());
    }

    [Fact]
    public void Removing_an_earlier_listener_while_an_event_fires_calls_no_other_twice()
    {
        var first = Named("A");
        EventManager.Listen(first);
        EventManager.Listen(Named("B", () => EventManager.RemoveListener(first)));
        EventManager.Listen(Named("C"));
        Assert.Equal("ABC|BC", FireTwice());
    }

    [Fact]
    public void A_listener_added_while_an_event_fires_is_called_last()
    {
        var late = Named("D");
        EventManager.Listen(Named("A", () => EventManager.Listen(late)));
        EventManager.Listen(Named("B"));
        Assert.Equal("ABD|ABD", FireTwice());
    }

    [Fact]
    public void A_listener_that_removes_and_adds_itself_again_is_called_once_per_event()
    {
        Action<object, Rang>? self = null;
        self = Named("A", () => { EventManager.RemoveListener(self); EventManager.Listen(self!); });
        EventManager.Listen(self);
        EventManager.Listen(Named("B"));
        Assert.Equal("AB|AB", FireTwice());
    }

    [Fact]
    public void A_failing_listener_stops_the_event_but_stays_registered()
    {
        int fires = 0;
        EventManager.Listen(Named("A", () => { if (fires++ == 0) throw new FormatException(); }));
        EventManager.Listen(Named("B"));
        Assert.Throws<FormatException>(() => EventManager.Fire(this, new Rang()));
        EventManager.Fire(this, new Rang());
        Assert.Equal("AAB", string.Concat(calls));
    }

    [Fact]
    public void Registering_the_same_method_of_an_object_twice_calls_it_once()
    {
        var listener = new SceneObject("Listener").AddComponent<Listener>();
        EventManager.Listen<Rang>(listener.OnRang);
        EventManager.Listen<Rang>(listener.OnRang);
        EventManager.Fire(this, new Rang());
        Assert.Equal(1, listener.Heard);
        EventManager.RemoveListener<Rang>(listener.OnRang);
        EventManager.Fire(this, new Rang());
        Assert.Equal(1, listener.Heard);
    }

    [Fact]
    public void A_component_listens_until_it_is_destroyed()
    {
        var listener = new SceneObject("Listener").AddComponent<Listener>();
        int bells = 0;
        EventManager.Listen<Rang>(listener.OnRang, listener);
        EventManager.Listen<Rang>(() => bells++, listener);
        EventManager.Listen("Bell", _ => bells++, listener);
        EventManager.Fire(this, new Rang());
        EventManager.Fire("Bell", this);
        EngineObject.Destroy(listener.Object);
        EventManager.Fire(this, new Rang());
        EventManager.Fire("Bell", this);
        EventManager.Listen<Rang>(listener.OnRang, listener);
        EventManager.Fire(this, new Rang());
        Assert.Equal((1, 2), (listener.Heard, bells));
    }

    [Fact]
    public void Removing_all_listeners_clears_typed_and_named_events_and_allows_new_ones()
    {
        Action<object?> cue = _ => calls.Add("cue");
        EventManager.Listen<Rang>(() => calls.Add("A"));
        EventManager.Listen("TileHint", cue);
        EventManager.RemoveAllListeners();
        EventManager.Fire(this, new Rang());
        EventManager.Fire("TileHint", this);
        Assert.Empty(calls);
        EventManager.Listen(Named("B"));
        EventManager.Listen("TileHint", cue);
        EventManager.Fire(this, new Rang());
        EventManager.Fire("TileHint", null);
        EventManager.Fire("tilehint", null);
        Assert.Equal(["B", "cue"], calls);
        EventManager.RemoveAllListeners();
        EventManager.Fire(this, new Rang());
        Assert.Equal(2, calls.Count);
    }

    [Fact]
    public void Removing_a_listener_of_a_named_event_while_it_fires_throws_but_leaves_it_working()
    {
        Action<object?>? once = null;
        once = _ => { calls.Add("A"); EventManager.RemoveListener("TileDrag", once!); };
        EventManager.Listen("TileDrag", once);
        EventManager.Listen("TileDrag", _ => calls.Add("B"));
        Assert.Throws<InvalidOperationException>(() => EventManager.Fire("TileDrag", this));
        EventManager.Fire("TileDrag", this);
        Assert.Equal(["A", "B"], calls);
    }

    [Fact]
    public void Null_or_blank_event_arguments_are_named_in_the_exception()
    {
        static string? Missing(Action call) => Assert.Throws<ArgumentNullException>(call).ParamName;
        Assert.Equal("_sender", Missing(() => EventManager.Fire((object)null!, new Rang())));
        Assert.Equal("_callback", Missing(() => EventManager.Listen((Action<object, Rang>)null!)));
        Assert.Equal("_eventId", Missing(() => EventManager.Listen(" ", null!)));
        Assert.Equal("_callback", Missing(() => EventManager.Listen("TileHint", null!)));
        Assert.Equal("_eventId", Missing(() => EventManager.Fire("", this)));
        EventManager.RemoveListener<Rang>(null);
    }

    [Fact]
    public void Firing_an_event_allocates_nothing()
    {
        int sum = 0;
        for (int i = 0; i < 10; i++)
        {
            int own = i;
            EventManager.Listen<Rang>((_, rang) => sum += rang.Number + own);
        }
        EventManager.Fire(this, new Rang(1));
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 100; i++) EventManager.Fire(this, new Rang(1));
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }
}
