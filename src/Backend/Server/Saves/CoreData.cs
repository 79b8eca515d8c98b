using System.Globalization;
using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <summary>The members of a player's core data that the server reads or owns. The rest of the object passes through as it is.</summary>
sealed class CoreData(JObject json)
{
    public const int CurrentSaveVersion = 3;

    public int SaveVersion { get => json.Int("SaveVersion"); set => json["SaveVersion"] = value; }

    /// <summary>The next level to play.</summary>
    public int Match3Level { get => json.Int("Match3Level"); set => json["Match3Level"] = value; }
    public int EndlessLevel { get => json.Int("ELevel"); set => json["ELevel"] = value; }

    /// <summary>The next level to play, counting story and endless levels together.</summary>
    public int LevelInAll => Match3Level + Math.Max(EndlessLevel - 1, 0);
    public int Streak { get => json.Int("Streak"); set => json["Streak"] = value; }

    /// <summary>The coins of the last win, until they are doubled.</summary>
    public int LastMatch3Reward { get => json.Int("LastMatch3Rwrd"); set => json["LastMatch3Rwrd"] = value; }
    public int Reputation { get => json.Int("Rep"); set => json["Rep"] = value; }
    public int UnlockedChapter { get => json.Int("ChUnlk"); set => json["ChUnlk"] = value; }
    public int PiggyBank { get => json.Int("PiggyBank"); set => json["PiggyBank"] = value; }
    public int ClaimedPiggyBankLevel { get => json.Int("ClaimedPiggyBankLvl"); set => json["ClaimedPiggyBankLvl"] = value; }

    /// <summary>In cents, like <see cref="HighestRMSpend"/>.</summary>
    public int TotalRMSpend { get => json.Int("TotalRMSpend"); set => json["TotalRMSpend"] = value; }
    public int HighestRMSpend { get => json.Int("HighestRMSpend"); set => json["HighestRMSpend"] = value; }
    public int CompetitionPoints { get => json.Int("CMpts"); set => json["CMpts"] = value; }
    public string? CompetitionGroup { get => json.Text("CMGroup"); set => json["CMGroup"] = value; }

    public bool PreWarmerReceived { get => json.Flag("PreWarmerReceived"); set => json["PreWarmerReceived"] = value; }
    public string FirstName => json.Text("FirstName") ?? "";
    public int CurrentRoom => json.Int("CR");

    public Lives Lives { get => Lives.Read(json["Lives"] as JObject ?? []); set => json["Lives"] = value.ToJson(); }

    /// <summary>A count by its member's name: a total, or an event's points.</summary>
    public int this[string member] { get => json.Int(member); set => json[member] = value; }

    /// <summary>Sets the initial values for a new player.</summary>
    public void Begin() => (SaveVersion, Match3Level, EndlessLevel, this[SavedObject.VersionMember]) = (CurrentSaveVersion, 1, 1, 0);

    public void Add(string member, int amount) => this[member] = checked(this[member] + amount);
}

/// <param name="RechargeTimes">When each missing life returns, in Unix seconds.</param>
sealed record Lives(int Extra, List<long> RechargeTimes)
{
    const string ExtraMember = "extraLives", TimesMember = "rechargeTimes";

    public static Lives Full => new(0, []);

    /// <summary>Reads stored lives, ignoring anything that isn't a time.</summary>
    public static Lives Read(JObject json) =>
        new(json.Int(ExtraMember), [.. json.List(TimesMember).OfType<JValue>().Select(time => time.Value).OfType<long>()]);

    /// <summary>Reads lives sent with a function, refusing invalid ones.</summary>
    public static Lives From(Arguments sent) =>
        new(sent.Number(ExtraMember), sent.List(TimesMember, time => Arguments.Whole(time, TimesMember, 0, long.MaxValue)));

    public bool IsRecharging(DateTime now) => LastPending(now) >= 0;

    /// <summary>Ends the last pending recharge or, if there is none, goes above the cap.</summary>
    public Lives WithOneMore(DateTime now) => LastPending(now) is >= 0 and var last
        ? this with { RechargeTimes = [.. RechargeTimes.Where((_, at) => at != last)] }
        : this with { Extra = checked(Extra + 1) };

    public JObject ToJson() => new() { [ExtraMember] = Extra, [TimesMember] = new JArray(RechargeTimes) };

    int LastPending(DateTime now) => RechargeTimes.FindLastIndex(time => time > now.UnixSeconds());
}

/// <summary>Reads members of saved objects. The game may have saved anything, so missing or invalid values count as empty or 0.</summary>
static class SavedMembers
{
    public static long Long(this JObject json, string name) => (json[name] as JValue)?.Value as long? ?? 0;

    public static int Int(this JObject json, string name) => (int)Math.Clamp(json.Long(name), int.MinValue, int.MaxValue);

    public static bool Flag(this JObject json, string name) => json[name] is JValue { Value: true };

    public static string? Text(this JObject json, string name) => (json[name] as JValue)?.Value as string;

    /// <summary>The minimum date if there is none.</summary>
    public static DateTime Time(this JObject json, string name)
    {
        const DateTimeStyles Utc = DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal;
        return DateTime.TryParse(json.Text(name), CultureInfo.InvariantCulture, Utc, out var time) ? time : DateTime.MinValue;
    }

    /// <summary>The format in which the game reads times.</summary>
    public static string ToIso(this DateTime time) => time.ToString("yyyy-MM-dd'T'HH:mm:ss.FFFFFFF'Z'", CultureInfo.InvariantCulture);

    /// <summary>For reading only: if the list was missing, changes to it are lost.</summary>
    public static JArray List(this JObject json, string name) => json[name] as JArray ?? [];

    /// <summary>For changing: adds the object if it is missing.</summary>
    public static JObject Child(this JObject json, string name) => json[name] as JObject ?? (JObject)(json[name] = new JObject());
}
