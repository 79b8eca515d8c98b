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
    public void A_promise_keeps_its_first_result_and_calls_late_handlers_at_once()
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
    public async Task A_failed_promise_notifies_its_handlers_and_fails_its_task()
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
    public void A_failing_task_fails_its_promise()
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
