using Newtonsoft.Json;
using Veyra.Core;

namespace Veyra.Server;

/// <summary>
/// The player's lives. Only the times at which missing lives return are stored; everything else follows from the server's clock. Changes
/// are kept only once the core data is saved.
/// </summary>
public sealed class UserLives
{
    public const string InfiniteLivesItemClass = "infinite_lives";

    /// <summary>How many seconds more than one recharge there may be between two lives.</summary>
    const int Slack = 60;

    static readonly long earliest = DateTimeOffset.MinValue.ToUnixTimeSeconds(), latest = DateTimeOffset.MaxValue.ToUnixTimeSeconds();

    /// <summary>Lives beyond those that recharge. They are used first.</summary>
    [JsonProperty] int extraLives;

    /// <summary>When each missing life returns, in Unix seconds.</summary>
    [JsonProperty] readonly List<long> rechargeTimes = [];

    public static int MaxRechargeableLives => VeyraServerSettings.Settings.LivesSettings.MaxRechargeableLives;

    [JsonIgnore]
    public int CurrentLives
    {
        get
        {
            CleanRechargeTimes();
            var now = Now;
            int cap = MaxRechargeableLives, lives = Math.Max(0, cap - rechargeTimes.Count);
            foreach (long time in rechargeTimes)
                if (ToDate(time) < now) lives++;
            return extraLives + Math.Min(lives, cap);
        }
    }

    public bool Recharging => CurrentLives < MaxRechargeableLives;
    public bool HasInfiniteLives => InfiniteLivesTimeRemaining > TimeSpan.Zero;
    public bool HasLives => CurrentLives >= 1 || HasInfiniteLives;

    public TimeSpan TimeUntilRecharge
    {
        get
        {
            if (!Recharging || rechargeTimes.Count == 0) return TimeSpan.Zero;
            DateTime now = Now, next = ToDate(rechargeTimes[^1]);
            foreach (long time in rechargeTimes)
                if (ToDate(time) is var date && date > now && date < next) next = date;
            return next > now ? next - now : TimeSpan.Zero;
        }
    }

    public TimeSpan TimeUntilFullyRecharged => MaxRechargeableLives - CurrentLives is > 0 and int missing
        ? TimeUntilRecharge + TimeSpan.FromSeconds((missing - 1) * RechargeTime)
        : TimeSpan.Zero;

    /// <summary>Negative once it has expired. Only the first such item counts: the server gives them all the same expiry.</summary>
    public TimeSpan InfiniteLivesTimeRemaining
    {
        get
        {
            var items = ServerService.User.Inventory?.Items;
            for (int i = 0; i < items?.Count; i++)
            {
                if (items[i].Expires is { } end && ServerService.GetCatalogItem(items[i].ItemId)?.ItemClass == InfiniteLivesItemClass)
                    return end - ServerService.Server.ServerTimeUTCNowNoDebug;
            }
            return TimeSpan.Zero;
        }
    }

    static DateTime Now => ServerService.Server.ServerTimeUTCNow;
    static long RechargeTime => VeyraServerSettings.Settings.LivesSettings.RechargeTime;

    /// <summary>A life that is used while another recharges returns one recharge after that.</summary>
    /// <exception cref="InvalidOperationException">There are no lives left.</exception>
    public void ConsumeLife()
    {
        if (CurrentLives == 0) throw new InvalidOperationException("Attempt to consume lives when user currently has 0 lives");
        if (extraLives >= 1)
        {
            extraLives--;
            return;
        }
        var now = Now;
        long start = rechargeTimes.Count == 0 ? ToUnix(now) : Math.Max(ToUnix(now), rechargeTimes[^1]);
        rechargeTimes.Add(start + RechargeTime);
        rechargeTimes.RemoveAll(time => ToDate(time) < now);
        CleanRechargeTimes();
    }

    /// <summary>Whether a life is still recharging at this time; by default, now.</summary>
    public bool CanRechargeLife(DateTime utcNow = default) => LastPendingRecharge(utcNow) >= 0;

    /// <summary>Immediately restores the life that would return last.</summary>
    public bool TryRechargeLife(DateTime utcNow = default)
    {
        int last = LastPendingRecharge(utcNow);
        if (last >= 0) rechargeTimes.RemoveAt(last);
        return last >= 0;
    }

    /// <summary>Restores missing lives first; the rest go above the cap.</summary>
    public void AddExtraLives(int amount)
    {
        var now = Now;
        while (amount > 0 && TryRechargeLife(now)) amount--;
        if (amount < 1) return;
        extraLives += amount;
        CleanRechargeTimes();
    }

    /// <summary>Restores all lives that recharge, and removes any extra ones.</summary>
    public void ResetLives()
    {
        extraLives = 0;
        rechargeTimes.Clear();
    }

    /// <summary>Removes invalid dates, and allows at most one recharge between two lives, whatever clock wrote them.</summary>
    void CleanRechargeTimes()
    {
        rechargeTimes.RemoveAll(static time => !IsDate(time));
        long before = ToUnix(Now), recharge = RechargeTime;
        for (int i = 0; i < rechargeTimes.Count; i++)
        {
            if (rechargeTimes[i] - before > recharge + Slack) rechargeTimes[i] = before + recharge;
            before = rechargeTimes[i];
        }
    }

    int LastPendingRecharge(DateTime utcNow)
    {
        var now = utcNow == default ? Now : utcNow;
        int last = rechargeTimes.Count - 1;
        while (last >= 0 && ToDate(rechargeTimes[last]) <= now) last--;
        return last;
    }

    static bool IsDate(long time) => time >= earliest && time <= latest;

    /// <summary>An invalid date counts as long past.</summary>
    static DateTime ToDate(long time) => DateTime.UnixEpoch.AddTicks(IsDate(time) ? time * TimeSpan.TicksPerSecond : 0);

    static long ToUnix(DateTime time) => (time - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerSecond;
}
