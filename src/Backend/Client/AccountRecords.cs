using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Backend.Client;

public enum LoginKind
{
    Device,
    Social,
    Apple,
}

static class LoginKinds
{
    /// <summary>The name that is sent and stored.</summary>
    public static string Name(this LoginKind kind) => kind.ToString().ToLowerInvariant();
}

/// <param name="NewlyCreated">Whether this login created the account.</param>
public sealed record LoginResult(string PlayerId, bool NewlyCreated, EntityToken EntityToken, AccountInfo Account)
{
    [JsonIgnore]
    public AuthenticationContext AuthenticationContext { get; internal set; } = null!;
}

public sealed record EntityToken(string Token, DateTime Expiration, EntityKey Entity)
{
    /// <summary>Leaves the token out, so that it can't end up in a log.</summary>
    public override string ToString() => $"Token of {Entity.Id} until {Expiration:u}";
}

/// <summary>A player and the player's entity share one id.</summary>
public sealed record EntityKey(string Id, string Type);

/// <param name="FriendCode">Eight letters that another player enters to become a friend.</param>
/// <param name="TotalUSDSpent">At list prices, in whole dollars; null before the first purchase.</param>
/// <param name="SocialId">The subject id of the social login, null without one; likewise <paramref name="AppleId"/>.</param>
public sealed record AccountInfo(
    string PlayerId, DateTime Created, string? DisplayName, string FriendCode, uint? TotalUSDSpent, string? SocialId, string? AppleId);

public sealed record FriendsResult(List<FriendInfo> Friends);

/// <param name="SocialId">For a neighbour from the story, the actor whose portrait is shown.</param>
public sealed record FriendInfo(string PlayerId, string? DisplayName, string? SocialId = null, string? SocialName = null);

public sealed record StatisticsResult(List<Statistic> Statistics);

public sealed record Statistic(string Name, int Value, uint Version = 0);

public sealed record TimeResult(DateTime Time);

public sealed record TextsResult(Dictionary<string, string> Data);

public sealed record EventContents(string EventNamespace, string Name, object? Payload);

/// <summary>A function's answer, or why it refused.</summary>
public sealed record FunctionResult(JToken? ReturnValue, ScriptError? Error);

/// <param name="Message">The name of the reason, such as "NotEnoughCurrency".</param>
/// <param name="StackTrace">The details, for a developer's log.</param>
public sealed record ScriptError(string Message, string StackTrace);

/// <summary>The result of a call that returns nothing.</summary>
public sealed record Done;
