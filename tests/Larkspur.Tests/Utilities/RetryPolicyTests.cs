using System.Text.RegularExpressions;
using Larkspur.Utilities;

namespace Larkspur.Tests;

public sealed class RetryPolicyTests : LarkspurTest
{
    readonly List<string> steps = [];

    Func<Task<int>> FailingTimes(int failures, Exception? failure = null) => () =>
    {
        steps.Add("attempt");
        return failures-- > 0 ? throw failure ?? new IOException("no net") : Task.FromResult(9);
    };

    RetryPolicy<int> Policy() => new RetryPolicy<int>()
        .RetryOnErrorRegexMatch(new Regex("net"))
        .AfterAttempt(() => steps.Add("after"))
        .BeforeRetry((count, _) => { steps.Add($"retry {count}"); return Task.FromResult(RetryOperation.Retry); });

    [Fact]
    public async Task A_retry_policy_retries_handled_failures_until_the_call_succeeds()
    {
        Assert.Equal(9, await Policy().Call(FailingTimes(2)));
        Assert.Equal(["attempt", "after", "retry 0", "attempt", "after", "retry 1", "attempt", "after"], steps);
    }

    [Fact]
    public async Task A_retry_policy_throws_the_last_failure_at_its_retry_limit()
    {
        await Assert.ThrowsAsync<IOException>(() => Policy().WithMaxRetryCount(1).Call(FailingTimes(5)));
        Assert.Equal(["attempt", "after", "retry 0", "attempt", "after"], steps);
    }

    [Theory]
    [InlineData(RetryOperation.DontRetryCallSuccessful)]
    [InlineData(RetryOperation.DontRetryThrowException)]
    public async Task The_retry_callback_can_stop_further_attempts(RetryOperation answer)
    {
        var call = Policy().BeforeRetry((_, _) => Task.FromResult(answer)).Call(FailingTimes(1));
        if (answer == RetryOperation.DontRetryCallSuccessful) Assert.Equal(0, await call);
        else await Assert.ThrowsAsync<IOException>(() => call);
    }

    public static readonly TheoryData<Exception, bool> Failures = new()
    {
        { new IOException("disk"), false },
        { new IOException("disk", new IOException("net")), true },
        { new AggregateException("net", new IOException("disk")), false },
        { new AggregateException(new IOException("disk"), new IOException("a", new IOException("net"))), true },
    };

    [Theory, MemberData(nameof(Failures))]
    public async Task A_retry_pattern_also_matches_inner_exceptions(Exception failure, bool handled)
    {
        var call = Policy().Call(FailingTimes(1, failure));
        if (handled) Assert.Equal(9, await call);
        else Assert.Same(failure, await Assert.ThrowsAnyAsync<Exception>(() => call));
    }

    [Fact]
    public void A_retry_policy_waits_between_attempts_and_stops_quietly_when_cancelled()
    {
        using var stop = new CancellationTokenSource();
        var call = Policy().WithRetryDelay(TimeSpan.FromSeconds(1)).Call(FailingTimes(5), stop.Token);
        Step(3);
        Assert.Equal(1, steps.Count(step => step == "attempt"));
        Step();
        Assert.Equal(2, steps.Count(step => step == "attempt"));
        stop.Cancel();
        Step(4);
        Assert.True(call.IsCompletedSuccessfully);
        Assert.Equal(2, steps.Count(step => step == "attempt"));
    }
}
