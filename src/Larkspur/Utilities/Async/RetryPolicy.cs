using System.Text.RegularExpressions;
using Engine;

namespace Larkspur.Utilities;

/// <summary>
/// Retries calls that fail in a way that it is told to handle. It is configured once, holds no state of a running call, and can run
/// several calls at once. Without a limit, it retries for as long as it handles the failures.
/// </summary>
public sealed class RetryPolicy<TResponse>
{
    /// <summary>Called before each retry.</summary>
    /// <param name="_currentRetryCount">The number of retries so far: 0 the first time.</param>
    public delegate Task<RetryOperation> BeforeRetryCallback(int _currentRetryCount, Exception? _previousEx);

    readonly List<Regex> handledErrorRegex = [];
    int maxRetryCount = -1;
    TimeSpan retryDelay;
    BeforeRetryCallback? beforeRetry;
    Action? afterAttempt;
    bool handleAllExceptions;

    public RetryPolicy<TResponse> HandleAllExceptions()
    {
        handleAllExceptions = true;
        return this;
    }

    /// <summary>Handles exceptions whose message, or that of an inner exception, matches.</summary>
    public RetryPolicy<TResponse> RetryOnErrorRegexMatch(Regex _regex)
    {
        handledErrorRegex.Add(_regex);
        return this;
    }

    public RetryPolicy<TResponse> RetryOnErrorRegexMatch(IEnumerable<Regex> _regex)
    {
        handledErrorRegex.AddRange(_regex);
        return this;
    }

    /// <summary>A negative count means no limit.</summary>
    public RetryPolicy<TResponse> WithMaxRetryCount(int _maxRetryCount)
    {
        maxRetryCount = _maxRetryCount;
        return this;
    }

    public RetryPolicy<TResponse> WithRetryDelay(TimeSpan _delay)
    {
        retryDelay = _delay;
        return this;
    }

    public RetryPolicy<TResponse> BeforeRetry(BeforeRetryCallback? _callback)
    {
        beforeRetry = _callback;
        return this;
    }

    public RetryPolicy<TResponse> AfterAttempt(Action? _callback)
    {
        afterAttempt = _callback;
        return this;
    }

    // Running and retrying a call.

    /// <summary>Runs the call until it succeeds, or fails in a way that isn't handled. Once cancelled, returns a default value.</summary>
    public Task<TResponse> Call(Func<Task<TResponse>> _asyncCall, CancellationToken _cancellationToken = default) =>
        AttemptCall(_asyncCall, 0, _cancellationToken);

    public Task Call(Func<Task> _asyncCall, CancellationToken _cancellationToken = default) => AttemptCall(async () =>
    {
        await _asyncCall();
        return default!;
    }, 0, _cancellationToken);

    async Task<TResponse> AttemptCall(Func<Task<TResponse>> _asyncCall, int _currentRetryCount, CancellationToken _cancellationToken)
    {
        if (_cancellationToken.IsCancellationRequested) return default!;
        TResponse response = default!;
        Exception? failure = null;
        try { response = await _asyncCall(); }
        catch (Exception raised) { failure = raised; }

        afterAttempt?.Invoke();
        if (failure is null) return response;
        if (!IsHandled(failure)) Raise(failure);
        var retry = AttemptRetry(_asyncCall, _currentRetryCount, failure, _cancellationToken);
        EngineLog.Error($"Error received, retrying operation: {failure}");
        return await retry;
    }

    async Task<TResponse> AttemptRetry(Func<Task<TResponse>> _asyncCall, int _currentRetryCount, Exception _previousEx,
        CancellationToken _cancellationToken)
    {
        if (maxRetryCount >= 0 && _currentRetryCount >= maxRetryCount) Raise(_previousEx);
        if (beforeRetry != null)
        {
            switch (await beforeRetry(_currentRetryCount, _previousEx))
            {
                case RetryOperation.DontRetryCallSuccessful: return default!;
                case RetryOperation.DontRetryThrowException: Raise(_previousEx); break;
            }
        }
        if (retryDelay > TimeSpan.Zero) await Wait.Seconds((float)retryDelay.TotalSeconds);
        return await AttemptCall(_asyncCall, _currentRetryCount + 1, _cancellationToken);
    }

    bool IsHandled(Exception failure) => handleAllExceptions || handledErrorRegex.Exists(pattern => Matches(failure, pattern));

    /// <summary>Searches the members of an aggregate exception, or else the chain of inner exceptions.</summary>
    static bool Matches(Exception? failure, Regex pattern)
    {
        if (failure is AggregateException aggregate) return aggregate.InnerExceptions.Any(member => Matches(member, pattern));
        for (var at = failure; at != null; at = at.InnerException)
            if (pattern.IsMatch(at.Message)) return true;
        return false;
    }

    /// <summary>Rethrows the same exception with its original stack trace.</summary>
    static void Raise(Exception failure) => System.Runtime.ExceptionServices.ExceptionDispatchInfo.Throw(failure);
}

/// <summary>What to do after a failed attempt.</summary>
public enum RetryOperation
{
    Retry = 0,

    /// <summary>Give up and throw the last exception.</summary>
    DontRetryThrowException = 1,

    /// <summary>Give up, but return a default value as if the call had succeeded.</summary>
    DontRetryCallSuccessful = 2,
}

/// <summary>A call ended without an exception of its own to report.</summary>
public sealed class RetryPolicyException(string _message) : Exception(_message);
