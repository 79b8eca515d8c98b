namespace Larkspur.Utilities;

/// <summary>A call ended without a failure of its own to report.</summary>
public sealed class RetryPolicyException(string _message) : Exception(_message);
