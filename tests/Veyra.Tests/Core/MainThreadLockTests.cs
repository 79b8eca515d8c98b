using Veyra.Core;

namespace Veyra.Tests.Core;

public sealed class MainThreadLockTests : PlayedGameTest
{
    readonly MainThreadLock door = new();

    int Warnings =>
        Log.Count(line => line.Message.StartsWith(
            "Long wait for main thread lock, trying to: second, waiting: first, waiting on stack: \n"));

    [Fact]
    public void Only_one_task_at_a_time_holds_the_main_thread_lock()
    {
        var first = door.Lock("first");
        Assert.Equal((true, "first"), (first.IsCompleted, door.CurrentLockReason));
        var second = door.Lock("second");
        Step(3);
        Assert.False(second.IsCompleted);
        first.Result.Dispose();
        Assert.Equal((false, null, null), (door.LockActive, door.CurrentLockReason, door.LockStackTrace));
        Step();
        Assert.Equal((true, "second"), (second.IsCompleted, door.CurrentLockReason));
        first.Result.Dispose();         // disposing it twice doesn't release anybody else's lock
        Assert.True(door.LockActive);
    }

    [Fact]
    public void A_long_wait_for_the_main_thread_lock_is_logged_once()
    {
        _ = door.Lock("first");
        _ = door.Lock("second");
        _ = door.Lock("second");
        Step(60);
        Assert.Equal(0, Warnings);      // 15 seconds are acceptable
        Step(60);
        Assert.Equal(1, Warnings);
    }

    [Fact]
    public void Long_lock_waits_are_not_logged_while_the_player_is_answering_or_away()
    {
        StartGame();
        var first = door.Lock("first");
        _ = door.Lock("second");
        MainThreadLock.PauseErrorLogging = true;
        Step(80);
        GameLoop.SetFocus(false);
        MainThreadLock.PauseErrorLogging = false;
        Step(80);
        Assert.Equal(0, Warnings);
        first.Result.Dispose();
    }
}
