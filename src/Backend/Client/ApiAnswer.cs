using System.Diagnostics.CodeAnalysis;
using System.Net;

namespace Backend.Client;

/// <summary>The outcome of a call: either its result or an error.</summary>
public class ApiAnswer(ApiRequest request, ApiError? error)
{
    public ApiRequest Request { get; } = request;
    public ApiError? Error { get; } = error;
}

/// <inheritdoc/>
public sealed class ApiAnswer<T>(ApiRequest request, T? result, ApiError? error) : ApiAnswer(request, error)
    where T : class
{
    public T? Result { get; } = result;

    [MemberNotNullWhen(true, nameof(Result))]
    public bool Succeeded => Result != null;
}

/// <summary>The game uses an error's status and name to decide whether to retry.</summary>
public enum ApiErrorCode
{
    AccountNotFound = 1001,
    AccountAlreadyLinked = 1011,
    ServiceUnavailable = 1123,
    GatewayTimeout = 2001,
    InternalServerError = 2002,
    APIClientRequestRateLimitExceeded = 2003,
    EntityFileOperationPending = 2004,
    NotLoggedIn = 2005,
    InvalidRequest = 2006,

    /// <summary>The player's disk is full or can't be written to. Only a server in the game's own process reports it.</summary>
    StorageOutOfReach = 2010,
}

public sealed record ApiError(ApiErrorCode Code, string Message)
{
    /// <summary>The operation that failed.</summary>
    public string Endpoint { get; init; } = "";

    public int HttpCode => Code switch
    {
        ApiErrorCode.NotLoggedIn => 401,
        ApiErrorCode.EntityFileOperationPending => 409,
        ApiErrorCode.APIClientRequestRateLimitExceeded => 429,
        ApiErrorCode.InternalServerError or ApiErrorCode.StorageOutOfReach => 500,
        ApiErrorCode.GatewayTimeout => 504,
        _ => 400,                                               // also ServiceUnavailable: any other status makes the game give up
    };

    public string HttpStatus => ((HttpStatusCode)HttpCode).ToString();

    /// <summary>Whether the same call may succeed later.</summary>
    public bool IsPassing => Code is ApiErrorCode.ServiceUnavailable or ApiErrorCode.GatewayTimeout or ApiErrorCode.InternalServerError
        or ApiErrorCode.APIClientRequestRateLimitExceeded or ApiErrorCode.EntityFileOperationPending or ApiErrorCode.StorageOutOfReach;

    /// <summary>The whole error on one line, for the log.</summary>
    public string Report => $"{Endpoint}: {Code} ({(int)Code}), {Message}";

    public override string ToString() => Report;
}
