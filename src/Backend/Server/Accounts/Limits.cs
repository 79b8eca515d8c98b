using Backend.Client;

namespace Backend.Server;

/// <summary>How often something may happen in an hour. It is counted in the database, for all processes that share it.</summary>
sealed class HourlyLimit(Call call, string name, int most)
{
    long HourAgo => call.RealNow.AddHours(-1).Stored();

    public bool IsReached => call.Options.LimitsRates
        && call.Sql.Number("SELECT amount FROM limits WHERE name = @name AND began > @HourAgo", new { name, HourAgo }) >= most;

    public static HourlyLimit NewAccounts(Call call, string address) => new(call, $"accounts:{Secrets.Hash(address)}", 20);

    /// <summary>Friends' and promotional codes together. Beyond it every code is unknown, so that guessing tells nothing.</summary>
    public static HourlyLimit WrongCodes(Call call) => new(call, $"codes:{call.PlayerId}", 10);

    public void Count()
    {
        if (!call.Options.LimitsRates) return;
        call.Sql.Run("DELETE FROM limits WHERE began <= @HourAgo", new { HourAgo });
        call.Sql.Run(
            "INSERT INTO limits VALUES (@name, @now, 1) ON CONFLICT (name) DO UPDATE SET amount = limits.amount + 1",
            new { name, now = call.RealNow.Stored() });
    }
}

/// <summary>Each player's calls in this minute. They are counted in memory: in the database, every load would be a write.</summary>
sealed class CallRates
{
    const int MostInAMinute = 600;

    readonly Dictionary<string, int> calls = [];
    long minute;

    public void Count(string player, DateTime now)
    {
        lock (calls)
        {
            if (now.Ticks / TimeSpan.TicksPerMinute is var current && current != minute) calls.Clear();
            minute = current;
            if ((calls[player] = calls.GetValueOrDefault(player) + 1) <= MostInAMinute) return;
        }
        throw new ApiFailure(ApiErrorCode.APIClientRequestRateLimitExceeded, $"More than {MostInAMinute} calls in a minute.");
    }
}
