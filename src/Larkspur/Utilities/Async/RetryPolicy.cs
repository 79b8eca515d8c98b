using System.Text.RegularExpressions;

namespace Larkspur.Utilities;

/// <summary>
/// Repeats work that fails in a way it is told to handle. It is configured once, holds no state of a running call and may
/// run several calls at a time. Without a limit it retries for as long as the failures are handled.
/// </summary>
public sealed partial class RetryPolicy<TResponse>
{
    /// <summary>Asked before each retry.</summary>
    /// <param name="_currentRetryCount">How many retries were made before: 0 the first time.</param>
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

    /// <summary>Handles failures whose message, or that of an inner failure, matches.</summary>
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

    /// <summary>A negative count sets no limit.</summary>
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
}
