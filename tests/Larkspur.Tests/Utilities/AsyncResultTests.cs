using Larkspur.Utilities;

namespace Larkspur.Tests;

public sealed class AsyncResultTests : LarkspurTest
{
    readonly List<string> told = [];

    AsyncResult<int> Promise()
    {
        var promise = new AsyncResult<int>();
        promise.OnComplete += () => told.Add("complete");
        promise.OnSuccess += () => told.Add("success");
        promise.OnSuccessResult += result => told.Add($"result {result}");
        promise.OnError += error => told.Add($"error {error}");
        return promise;
    }

    [Fact]
    public void The_first_finish_wins_and_late_handlers_are_told_at_once()
    {
        var promise = Promise();
        promise.Complete(3).Complete(4).FailWithError("late");
        Assert.Equal(["complete", "success", "result 3"], told);
        Assert.Equal(3, promise.Task.Result);

        told.Clear();
        promise.OnError += _ => told.Add("never");
        promise.OnSuccessResult += result => told.Add($"late {result}");
        Assert.Equal(["late 3"], told);
    }

    [Fact]
    public async Task A_failure_reaches_handlers_and_the_task_view()
    {
        var promise = Promise();
        var view = promise.Task;
        promise.OnComplete += () => told.Add($"{promise.Completed} {promise.HadError} {promise.Result}");
        promise.FailWithError("lost", 7);
        Assert.Equal(["complete", "False True 7", "error lost"], told);
        Assert.Equal("lost", (await Assert.ThrowsAsync<InvalidOperationException>(() => view)).Message);
    }

    [Fact]
    public void A_cancelled_promise_can_still_be_finished()
    {
        var promise = Promise();
        var view = promise.Task;
        promise.Cancel();
        Assert.True(promise.KeepsWaiting);
        promise.Complete(1);
        Assert.True(promise is { Completed: true, Canceled: true });
        Assert.True(view.IsCanceled);
        Assert.Equal("result 1", told[^1]);
    }

    [Fact]
    public void A_task_that_fails_fails_its_promise()
    {
        var failure = new InvalidOperationException("broken");
        var fromTask = AsyncResult<int>.FromTask(Task.FromException<int>(failure));
        var fromFactory = AsyncResult<int>.FromTask(() => throw failure);
        Assert.True(fromTask is { Completed: true, HadError: true });
        Assert.Same(failure, fromTask.Exception);
        Assert.Same(failure, fromFactory.Exception);
        Assert.Equal(5, AsyncResult<int>.FromTask(() => Task.FromResult(5)).Result);
    }
}
