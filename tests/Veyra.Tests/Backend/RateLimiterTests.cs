using Veyra.Server;

namespace Veyra.Tests.Adapters;

public sealed class RateLimiterTests : GameTest
{
    static Task Write() => BackendRateLimiter.WaitBackendReadyAsync(BackendRateLimiter.ApiCallType.EntityProfileUpdate);

    /// <param name="after">Seconds between the eighth write and the ninth.</param>
    [Theory, InlineData(0, 8, 1), InlineData(10, 6, 0), InlineData(15, 0, 0)]
    public void The_ninth_write_waits_for_the_rate_limit_but_never_more_than_8_seconds(int after, int waits, int errors)
    {
        for (int i = 0; i < 8; i++) Assert.True(Write().IsCompleted);
        Step(after, 1);

        // Setting the device's clock back must not make anybody wait.
        Clock.DateSource = () => new DateTime(2001, 1, 1);
        var ninth = Write();
        StepUntil(() => ninth.IsCompleted, seconds: 1);

        Assert.Equal(after + waits, Clock.UnscaledTime, 1);
        Assert.Equal(errors, Log.Count(line => line.Kind == LogKind.Error));
    }

    [Fact]
    public void Steady_writes_are_eventually_delayed_by_the_five_minute_limit()
    {
        for (int i = 0; i < 45; i++)
        {
            Assert.True(Write().IsCompleted);
            Step(1, 2);
        }
        Assert.False(Write().IsCompleted);
        Assert.Contains(Log, line => line.Message.Contains("(5 minutes)"));
    }
}
