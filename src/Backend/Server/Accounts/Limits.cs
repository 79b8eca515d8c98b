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

/// <summary>How often something may happen in a minute. It is counted in memory: in the database, every load would be a write.</summary>
sealed class MinuteLimit(int most)
{
    readonly Dictionary<string, int> counts = [];
    long minute;

    public bool TryCount(string who, DateTime now)
    {
        lock (counts)
        {
            if (now.Ticks / TimeSpan.TicksPerMinute is var current && current != minute) counts.Clear();
            minute = current;
            return (counts[who] = counts.GetValueOrDefault(who) + 1) <= most;
        }
    }

    /// <exception cref="ApiFailure">That was once too often.</exception>
    public void Count(string who, DateTime now)
    {
        if (TryCount(who, now)) return;
        throw new ApiFailure(ApiErrorCode.APIClientRequestRateLimitExceeded, $"More than {most} calls in a minute.");
    }
}
