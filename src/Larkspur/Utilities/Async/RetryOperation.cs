namespace Larkspur.Utilities;

/// <summary>What to do after a failed attempt.</summary>
public enum RetryOperation
{
    Retry = 0,

    /// <summary>Give up: the call fails with the last failure.</summary>
    DontRetryThrowException = 1,

    /// <summary>Give up, but let the call end as if it had succeeded, with a default value.</summary>
    DontRetryCallSuccessful = 2,
}
