using Backend.Client;

namespace Backend.Server;

/// <summary>Limits how often something may happen in an hour. Counted in the database, for all processes that share it.</summary>
sealed class HourlyLimit(Call call, string name, int most)
{
    long HourAgo => call.RealNow.AddHours(-1).Stored();

    public bool IsReached => call.Options.LimitsRates
        && call.Sql.Number("SELECT amount FROM limits WHERE name = @name AND began > @HourAgo", new { name, HourAgo }) >= most;

    public static HourlyLimit NewAccounts(Call call, string address) => new(call, $"accounts:{Secrets.Hash(address)}", 20);

    /// <summary>For friend codes and promo codes together. Beyond it, every code counts as unknown, so guessing reveals nothing.</summary>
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

/// <summary>Limits how often something may happen in a minute, in memory: in the database, every load would cause a write.</summary>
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

    /// <exception cref="ApiFailure">The limit is exceeded.</exception>
    public void Count(string who, DateTime now)
    {
        if (TryCount(who, now)) return;
        throw new ApiFailure(ApiErrorCode.APIClientRequestRateLimitExceeded, $"More than {most} calls in a minute.");
    }
}
