namespace Engine.Tests;

public sealed class ComponentLifeTests : EngineTest
{
    static readonly List<string> calls = [];

    sealed class Diary : Component
    {
        protected internal override void Awake() => calls.Add($"{Name} awake");
        protected internal override void OnEnable() => calls.Add($"{Name} on");
        protected internal override void Start() => calls.Add($"{Name} start");
        protected internal override void Update() => calls.Add($"{Name} update");
        protected internal override void LateUpdate() => calls.Add($"{Name} late");
        protected internal override void OnDisable() => calls.Add($"{Name} off");
        protected internal override void OnDestroy() => calls.Add($"{Name} end");
    }

    [UpdateOrder(-1)]
    sealed class Early : Component
    {
        protected internal override void Update() => calls.Add("early");
    }

    public ComponentLifeTests() => calls.Clear();

    static void AssertCalls(params string[] expected)
    {
        Assert.Equal(expected, calls);
        calls.Clear();
    }

    [Fact]
    public void Activating_a_tree_immediately_wakes_parents_then_children_and_starts_them_before_updates()
    {
        var parent = new SceneObject("parent");
        parent.SetActive(false);
        parent.AddComponent<Diary>();
        new SceneObject("child", parent).AddComponent<Diary>();
        Step();
        AssertCalls();

        parent.SetActive(true);
        AssertCalls("parent awake", "child awake", "parent on", "child on");
        new SceneObject("early").AddComponent<Early>();
        Step();
        AssertCalls("parent start", "child start", "early", "parent update", "child update", "parent late", "child late");

        parent.SetActive(false);
        parent.SetActive(true);
        AssertCalls("parent off", "child off", "parent on", "child on");
        EngineObject.Destroy(parent);
        AssertCalls("parent off", "child off", "parent end", "child end");
    }

    sealed class Maker : Component
    {
        protected internal override void Update()
        {
            if (Object.GetComponent<Early>() is null) Object.AddComponent<Early>();
        }
    }

    [Fact]
    public void A_component_added_during_an_update_runs_in_its_declared_order_from_the_next_frame()
    {
        var maker = new SceneObject("maker");
        maker.AddComponent<Maker>();
        maker.AddComponent<Diary>();
        Step();
        calls.Clear();
        Step();
        AssertCalls("early", "maker update", "maker late");
    }

    sealed class Leaving : Component
    {
        public bool OnWaking;

        protected internal override void Awake()
        {
            if (OnWaking) Destroy(Object);
        }

        protected internal override void OnEnable() => Destroy(Object);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Siblings_still_wake_when_a_child_destroys_itself_during_activation(bool onWaking)
    {
        var parent = new SceneObject("parent");
        parent.SetActive(false);
        new SceneObject("leaving", parent).AddComponent<Leaving>().OnWaking = onWaking;
        new SceneObject("next", parent).AddComponent<Diary>();
        new SceneObject("last", parent).AddComponent<Diary>();
        parent.SetActive(true);
        AssertCalls("next awake", "last awake", "next on", "last on");
    }

    [Fact]
    public void A_destroyed_object_counts_as_null_immediately()
    {
        var thing = new SceneObject("thing");
        var diary = thing.AddComponent<Diary>();
        EngineObject.Destroy(thing);
        Assert.True(thing == null);
        Assert.True(diary == null);
        Assert.Null(diary.OrNull()?.Name);
        Assert.Empty(Scenes.Current.Roots);
    }

    sealed class Failing : Component
    {
        protected internal override void Update() => throw new InvalidOperationException("broken");
    }

    [Fact]
    public void A_failing_component_is_reported_and_the_others_still_update()
    {
        new SceneObject("bad").AddComponent<Failing>();
        new SceneObject("good").AddComponent<Diary>();
        Step();
        Assert.Contains("good update", calls);
        Assert.Contains(Log, line => line.Kind == LogKind.Exception && line.Message.Contains("broken"));
    }

    [Fact]
    public void Moving_an_object_under_an_inactive_parent_disables_it()
    {
        var shelf = new SceneObject("shelf");
        shelf.SetActive(false);
        var thing = new SceneObject("thing");
        thing.AddComponent<Diary>();
        thing.Transform.SetParent(shelf.Transform);
        AssertCalls("thing awake", "thing on", "thing off");
        thing.Transform.SetParent(null);
        AssertCalls("thing on");
    }
}
