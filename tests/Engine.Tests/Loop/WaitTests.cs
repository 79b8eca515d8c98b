using System.Collections;

namespace Engine.Tests;

public sealed class WaitTests : EngineTest
{
    readonly List<string> steps = [];

    [Fact]
    public void WaitsEndInTheirOwnFrameAndInGameTime()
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
    public void ACancelledWaitRaisesInItsWaiterOnly()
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
    public void WorkThatNobodyAwaitsReportsItsFailure()
    {
        async Task Fail() { await Wait.NextFrame(); throw new InvalidOperationException("lost"); }
        Fail().Forget();
        Step(2);
        Assert.Contains(Log, line => line.Message.Contains("lost"));
    }

    [Fact]
    public void BackgroundWorkResumesOnTheMainThread()
    {
        var isMain = new List<bool>();
        async Task Walk()
        {
            isMain.Add(await Background.Run(() => MainThread.IsCurrent));
            isMain.Add(MainThread.IsCurrent);
        }
        var walk = Walk();
        for (int i = 0; i < 1000 && !walk.IsCompleted; i++) { Step(); Thread.Sleep(1); }
        Assert.Equal([false, true], isMain);
    }

    sealed class Owner : Component;

    [Fact]
    public void ARoutineRunsAtOnceToItsFirstYieldAndEndsWithItsObject()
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
    public void WaitingEveryFrameAllocatesNothing()
    {
        async Task Walk() { while (true) await Wait.NextFrame(); }
        Walk().Forget();
        Step(100);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Step(100);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }
}
