using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <summary>
/// Merges what the game saves into what is stored, according to who owns each member. No save is refused because of its version. One made
/// before the last answer arrived is late: it can't change members that both sides write.
/// </summary>
static class SaveRules
{
    /// <summary>The prefix of the flags in the generic data that mark a scene's reward as paid.</summary>
    public const string RewardKeyPrefix = "GRw_";

    /// <summary>Leaves room for a lifetime of answers.</summary>
    const long HighestVersion = 1L << 52;

    /// <summary>Applies what the game's save of an object may change.</summary>
    delegate void Rule(JObject stored, JObject sent, bool isLate);

    static readonly Dictionary<SaveKey, Rule> rules = new()
    {
        [SaveKey.CoreData] = MergeCoreData,
        [SaveKey.SecondaryData] = MergeSecondaryData,
        [SaveKey.Goals] = MergeGoals,
        [SaveKey.GenericData] = MergeGenericData,
        [EventKind.Progression.Chest] = MergeChest,
        [EventKind.Cascade.Chest] = MergeChest,
        [EventKind.SeasonPass.Chest] = MergeChest,
    };

    public static void Save(Call call, SaveKey key, JToken sent)
    {
        if (SaveOperations.IsComposed(key) || (key == SaveKey.Dev && !call.IsDeveloper)) return;
        var saved = Merge(call, key, sent);
        saved.SavedVersion = Math.Max(saved.SavedVersion, VersionOf(sent) ?? 0);
    }

    /// <summary>Merges an object that was sent with a function, and so doesn't count as saved in the version map.</summary>
    public static SavedObject Merge(Call call, SaveKey key, JToken sent)
    {
        var saved = call.Saves.Open(key);
        var rule = rules.GetValueOrDefault(key);
        // An object that only the game changes has the version of its last save, so it needn't be parsed.
        var (storedVersion, sentVersion) = (rule == null ? saved.SavedVersion : saved.Version, VersionOf(sent));
        if (rule != null)
        {
            var members = sent as JObject ?? throw new BadArgument($"{key.Name} must be an object.");
            bool isLate = (sentVersion ?? 0) < saved.AnsweredVersion;
            if (call.IsDeveloper && !isLate) TakeAllBut(saved.Json, members);
            else rule(saved.Json, members, isLate);
        }
        else saved.Replace(sent);

        if (key == SaveKey.Goals) saved.Json["Rewards"] = new JArray();     // both sides draw the same prizes
        if (sentVersion != null || storedVersion > 0) saved.Version = Math.Max(storedVersion, sentVersion ?? 0);
        return saved;
    }

    static long? VersionOf(JToken sent) => (sent as JObject)?[SavedObject.VersionMember] is { } version
        ? Arguments.Whole(version, SavedObject.VersionMember, 0, HighestVersion)
        : null;

    static void MergeCoreData(JObject stored, JObject sent, bool isLate)
    {
        Take(stored, sent, "SaveVersion", "Ver", "FirstName", "LastName", "CR", "PlayTime");
        if (isLate) return;
        Take(stored, sent, "Lives");
        var core = new CoreData(stored);
        if (sent.ContainsKey("Streak")) core.Streak = Math.Clamp(new CoreData(sent).Streak, 0, Math.Max(0, core.Streak));
    }

    static void MergeSecondaryData(JObject stored, JObject sent, bool isLate) => TakeAllBut(stored, sent, "DailyReward");

    static void MergeGoals(JObject stored, JObject sent, bool isLate)
    {
        Take(stored, sent, "GoalDate");
        if (!isLate) Take(stored, sent, "Goals");
    }

    static void MergeGenericData(JObject stored, JObject sent, bool isLate)
    {
        const string Flags = "BoolSaveData";
        var paid = stored.Child(Flags).Properties().Where(IsRewardKey);
        var games = (sent[Flags] as JObject ?? []).Properties().Where(flag => !IsRewardKey(flag));
        stored[Flags] = new JObject(games.Concat(paid));
        TakeAllBut(stored, sent, Flags);

        static bool IsRewardKey(JProperty flag) => flag.Name.StartsWith(RewardKeyPrefix, StringComparison.Ordinal);
    }

    static void MergeChest(JObject stored, JObject sent, bool isLate) => Take(stored, sent, "ShowPopupFlag");

    static void Take(JObject stored, JObject sent, params string[] names)
    {
        foreach (string name in names)
            if (sent.TryGetValue(name, out var value)) stored[name] = value;
    }

    /// <summary>Ignores the case of names, as the game does when it reads them.</summary>
    static void TakeAllBut(JObject stored, JObject sent, string? kept = null)
    {
        foreach (var member in stored.Properties().Where(member => member.Name != kept).ToList()) member.Remove();
        stored.Add(sent.Properties().Where(member => !member.Name.Equals(kept, StringComparison.OrdinalIgnoreCase)));
    }
}
