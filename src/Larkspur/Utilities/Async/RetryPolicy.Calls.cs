using System.Text.RegularExpressions;
using Engine;

namespace Larkspur.Utilities;

// Running and repeating a call.
public sealed partial class RetryPolicy<TResponse>
{
    /// <summary>Runs the work until it succeeds or its failure isn't handled. Once cancelled, it ends with a default value.</summary>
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

    async Task<TResponse> AttemptRetry(Func<Task<TResponse>> _asyncCall, int _currentRetryCount, Exception _previousEx, CancellationToken _cancellationToken)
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

    /// <summary>Looks through the members of an aggregate failure, else along the chain of inner failures.</summary>
    static bool Matches(Exception? failure, Regex pattern)
    {
        if (failure is AggregateException aggregate) return aggregate.InnerExceptions.Any(member => Matches(member, pattern));
        for (var at = failure; at != null; at = at.InnerException)
            if (pattern.IsMatch(at.Message)) return true;
        return false;
    }

    /// <summary>Fails with the very same failure, keeping the trace of where it was first raised.</summary>
    static void Raise(Exception failure) => System.Runtime.ExceptionServices.ExceptionDispatchInfo.Throw(failure);
}
