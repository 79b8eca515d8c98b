using System.Collections;

namespace Engine.Tests;

public sealed class WaitTests : EngineTest
{
    readonly List<string> steps = [];

    [Theory]
    [InlineData("alone")]
    [InlineData("with all")]
    [InlineData("with any")]
    [InlineData("with a token")]
    public void Keeping_a_pledge_resumes_its_waiter_after_the_call_but_in_the_same_frame(string how)
    {
        var pledge = new Pledge();
        async Task Ask()
        {
            await (how switch
            {
                "with all" => Task.WhenAll(pledge.Task, Task.CompletedTask),
                "with any" => Task.WhenAny(pledge.Task, new Pledge().Task),
                "with a token" => pledge.Task.WaitAsync(new CancellationTokenSource().Token),
                _ => pledge.Task,
            });
            steps.Add($"resumed {Clock.Frame}");
        }
        async Task Answer()
        {
            await Wait.NextFrame();
            pledge.Keep();
            pledge.Cancel();
            steps.Add($"kept {Clock.Frame}");
        }
        Ask().Forget();
        Answer().Forget();
        Step();
        Assert.Equal(["kept 1", "resumed 1"], steps);
    }

    [Fact]
    public void Waits_end_in_the_right_frame_by_game_time_or_unscaled_time()
    {
        async Task Walk()
        {
            steps.Add($"start {Clock.Frame}");
            await Wait.NextFrame();
            steps.Add($"next {Clock.Frame}");
            await Wait.Seconds(0.5f);
            steps.Add($"half a second {Clock.Frame}");
            Clock.TimeScale = 0;
            await Wait.UnscaledSeconds(0.25f);
            steps.Add($"unscaled {Clock.Frame}");
            await Wait.Seconds(0.25f);
            steps.Add("never");
        }
        Walk().Forget();
        Step(8);
        Assert.Equal(["start 0", "next 1", "half a second 3", "unscaled 4"], steps);
    }

    [Fact]
    public void A_cancelled_wait_throws_only_in_the_code_that_awaits_it()
    {
        using var stop = new CancellationTokenSource();
        async Task Walk()
        {
            try { await Wait.Seconds(100, stop.Token); }
            catch (OperationCanceledException) { steps.Add("cancelled"); }
        }
        Walk().Forget();
        Step();
        stop.Cancel();
        Step();
        Assert.Equal(["cancelled"], steps);
        Assert.Empty(Log);
    }

    [Fact]
    public void A_wait_fails_when_its_condition_throws()
    {
        bool fails = false;
        async Task Walk()
        {
            try { await Wait.Until(() => fails ? throw new InvalidOperationException() : false); }
            catch (InvalidOperationException) { steps.Add("failed"); }
        }
        Walk().Forget();
        fails = true;
        Step();
        Assert.Equal(["failed"], steps);
    }

    [Fact]
    public void A_failure_in_work_that_nobody_awaits_is_logged()
    {
        async Task Fail() { await Wait.NextFrame(); throw new InvalidOperationException("lost"); }
        Fail().Forget();
        Step(2);
        Assert.Contains(Log, line => line.Message.Contains("lost"));
    }

    [Fact]
    public void Background_work_resumes_on_the_main_thread()
    {
        var isMain = new List<bool>();
        async Task Walk()
        {
            isMain.Add(await Background.Run(() => MainThread.IsCurrent));
            isMain.Add(MainThread.IsCurrent);
        }
        var walk = Walk();
        StepUntilReal(() => walk.IsCompleted);
        Assert.Equal([false, true], isMain);
    }

    sealed class Owner : Component;

    [Fact]
    public void A_routine_runs_to_its_first_yield_at_once_and_ends_when_its_object_is_deactivated()
    {
        IEnumerator Inner() { steps.Add("inner"); yield return null; }
        IEnumerator Walk()
        {
            steps.Add("first");
            yield return Inner();
            steps.Add("second");
            yield return new SecondsPassed(0.5f);
            steps.Add("never");
        }
        var owner = new SceneObject("owner").AddComponent<Owner>();
        var routine = owner.StartRoutine(Walk());
        Assert.Equal(["first", "inner"], steps);
        Step();
        Assert.Equal(["first", "inner", "second"], steps);
        owner.Object.SetActive(false);
        Step(5);
        Assert.Equal(3, steps.Count);
        Assert.False(routine.IsRunning);
    }

    [Fact]
    public void A_routine_that_deactivates_its_object_still_runs_to_its_next_yield()
    {
        var owner = new SceneObject("owner").AddComponent<Owner>();
        IEnumerator Walk(string own)
        {
            try
            {
                yield return null;
                owner.Object.SetActive(false);
                steps.Add(own);
                yield return null;
                steps.Add("never");
            }
            finally { steps.Add("left"); }
        }
        owner.StartRoutine(Walk("own"));
        Step(3);
        Assert.Equal(["own", "left"], steps);
        Assert.Empty(Log);
    }

    sealed class Faulty : FrameCondition
    {
        public override bool KeepsWaiting => throw new InvalidOperationException("no condition");
    }

    /// <summary>A routine must end when something it waits for fails, or whoever waits for it would do so for ever.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_routine_fails_when_what_it_waits_for_fails(bool isTask)
    {
        IEnumerator Walk() { yield return null; yield return isTask
            ? Task.FromException(new InvalidOperationException("no condition")) : new Faulty(); }
        IEnumerator Follow(Routine other) { yield return other; steps.Add("after"); }
        var owner = new SceneObject("owner").AddComponent<Owner>();
        var routine = owner.StartRoutine(Walk());
        owner.StartRoutine(Follow(routine));
        Step(3);
        Assert.Equal((false, "no condition"), (routine.IsRunning, routine.Failure?.Message));
        Assert.Equal(["after"], steps);
        Assert.Single(Log, line => line.Message.Contains("no condition"));
    }

    [Fact]
    public void A_wait_bound_to_an_object_ends_when_its_work_ends_or_fails_or_the_object_dies()
    {
        var owner = new SceneObject("owner").AddComponent<Owner>();
        TaskCompletionSource done = new(), failed = new(), never = new();
        Task[] waits = [owner.WhileAlive(done.Task), owner.WhileAlive(failed.Task), owner.WhileAlive(never.Task)];
        done.SetResult();
        failed.SetException(new InvalidOperationException());
        Step();
        Assert.Equal([TaskStatus.RanToCompletion, TaskStatus.Faulted, TaskStatus.WaitingForActivation], waits.Select(w => w.Status));
        EngineObject.Destroy(owner.Object);
        Step();
        Assert.Equal(TaskStatus.RanToCompletion, waits[2].Status);
    }

    [Fact]
    public void Waiting_every_frame_allocates_nothing()
    {
        async Task Walk() { while (true) await Wait.NextFrame(); }
        Walk().Forget();
        Step(100);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Step(100);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }
}
