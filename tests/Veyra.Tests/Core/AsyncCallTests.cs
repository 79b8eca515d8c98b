using Larkspur.Localisation;
using Veyra.Core;

namespace Veyra.Tests.Core;

/// <summary>Failing work, and the popup that asks the player about it.</summary>
public sealed class AsyncCallTests : PlayedGameTest
{
    static readonly LocID title = "QuitTitle", body = "QuitBody";

    int attempts;

    /// <summary>Work that takes a frame, fails this many times, and then returns the number of attempts.</summary>
    Func<Task<int>> FailsTimes(int times, string message = "Error 403 FORBIDDEN") => async () =>
    {
        int attempt = ++attempts;
        await Wait.NextFrame();
        return attempt <= times ? throw new InvalidOperationException(message) : attempt;
    };

    static bool IsBusy => Panels.ActivePanels.Contains(UIPanelIds.UnobtrusiveLoadingIcon);

    [Fact]
    public void A_call_that_fails_twice_asks_the_player_and_can_succeed_on_the_next_try()
    {
        StartGame();
        var call = AsyncCall.TryAllowRetry(FailsTimes(2), title, body);
        Assert.True(IsBusy);
        StepUntil(() => attempts == 2, seconds: 0.01f);
        Assert.False(IsBusy || Panels.PanelIsActive(UIPopupIds.PopupErrorRetry));
        Assert.Contains(Log, line => line.Kind == LogKind.Warning && line.Message.StartsWith(
            "AUTO-Retry first attempt after failure: System.InvalidOperationException: Error 403 FORBIDDEN"));
        StepUntil(() => Panels.PanelIsActive(UIPopupIds.PopupErrorRetry));
        Settle();
        Assert.Single(Texts("Leaving already?"));
        Assert.Empty(Texts("Not now"));
        Assert.True(MainThreadLock.PauseErrorLogging);      // the time a player takes to decide is no error
        Click("Try again");
        StepUntil(() => call.IsCompleted);
        Assert.False(MainThreadLock.PauseErrorLogging);
        Assert.Equal((true, 3, null), (call.Result.Successful, call.Result.Result, call.Result.Error));
    }

    [Fact]
    public void Declining_to_retry_a_call_throws_its_last_error()
    {
        StartGame();
        var call = SafeServerCall.Create(FailsTimes(9)).AllowCancel().WithErrorMessage(title, body).Execute();
        StepUntil(() => Panels.PanelIsActive(UIPopupIds.PopupErrorRetry));
        Settle();
        Click("Not now");
        StepUntil(() => call.IsCompleted);
        Assert.Equal("Error 403 FORBIDDEN", Assert.IsType<InvalidOperationException>(call.Exception!.InnerException).Message);
        Assert.Equal(2, attempts);
    }

    [Theory]
    [InlineData("unknown", false, 1)]
    [InlineData("unknown", true, 2)]
    [InlineData("Failed to upload backend entity file 'x'", false, 2)]
    [InlineData("art/x.svg: The file can't be fetched from https://x: refused", false, 2)]
    public void Only_temporary_failures_are_retried_unless_all_errors_are_caught(string message, bool catchesAll, int expected)
    {
        StartGame();
        var call = AsyncCall.TryAllowRetry(FailsTimes(1, message), title, body, rethrowException: false, catchAllErrors: catchesAll);
        StepUntil(() => call.IsCompleted);
        Assert.Equal((expected, expected == 2, expected == 2 ? null : message),
            (attempts, call.Result.Successful, call.Result.Error?.Message));
        Assert.Equal(expected == 1,
            Log.Any(line => line.Message.StartsWith("RETRY POPUP - Failed to connect: System.InvalidOperationException: unknown")));
    }

    [Fact]
    public void A_failed_call_that_is_no_longer_needed_counts_as_successful()
    {
        StartGame();
        var call = SafeServerCall.Create(FailsTimes(9)).OnFailureCheckStillRequired(() => Task.FromResult(false)).Execute();
        StepUntil(() => call.IsCompleted);
        Assert.Equal((1, true, 0), (attempts, call.Result.Successful, call.Result.Result));
    }

    [Fact]
    public void Calls_that_fail_together_ask_the_player_only_once()
    {
        StartGame();
        var calls = AsyncCall.TryAllowRetry([FailsTimes(4), FailsTimes(4)], title, body);
        StepUntil(() => Panels.PanelIsActive(UIPopupIds.PopupErrorRetry));
        Settle();
        Click("Try again");
        StepUntil(() => calls.IsCompleted);
        Assert.Equal((6, true), (attempts, calls.Result.Successful));
        Assert.False(Panels.PanelIsActive(UIPopupIds.PopupErrorRetry));
    }

    [Fact]
    public void Error_messages_appear_one_after_another()
    {
        StartGame();
        Task several = Task.WhenAll(Fail("One"), Fail("Two"));
        var first = AsyncCall.Try(several, rethrowException: false);
        var second = AsyncCall.Try(FailsTimes(1, "Three")());
        StepUntil(() => Panels.PanelIsActive(UIPopupIds.PopupError));
        Settle();
        Assert.Single(Scenes.FindAll<Label>(), label => label.IsActiveAndEnabled && label.Text.EndsWith("One\nTwo"));
        Assert.False(Panels.PanelIsActive(UIPopupIds.PopupDefault) || IsBusy);
        Click("Got it");
        StepUntil(() => Panels.PanelIsActive(UIPopupIds.PopupDefault));
        Settle();
        Assert.IsType<AggregateException>(first.Result.Error);
        Click("Got it");
        StepUntil(() => second.IsCompleted);
        Assert.Equal("Three", second.Exception!.InnerException!.Message);

        static Task Fail(string message) => Task.FromException(new InvalidOperationException(message));
    }

    [Fact]
    public void Overlapping_calls_share_one_loading_icon()
    {
        StartGame();
        TaskCompletionSource one = new(), other = new();
        var calls = Task.WhenAll(AsyncCall.Try(one.Task), AsyncCall.Try(other.Task),
            AsyncCall.Try(other.Task, loadingScreenType: AsyncCall.LoadingScreenType.None));
        one.SetResult();
        Step();
        Assert.True(IsBusy);
        other.SetResult();
        Step();
        Assert.False(IsBusy);
        Assert.True(calls.IsCompletedSuccessfully);
        AsyncCall.HideLoadingScreen(AsyncCall.LoadingScreenType.UnobtrusiveLoadingIcon);        // once too often
        AsyncCall.ShowLoadingScreen(AsyncCall.LoadingScreenType.UnobtrusiveLoadingIcon);
        Assert.True(IsBusy);
    }
}
