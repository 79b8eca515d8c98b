using Newtonsoft.Json.Linq;

namespace Backend.Server;

sealed record EventSettings(
    List<LiveEvent> ProgressionEvents, int ProgressionEventCooldownSeconds, int NormalLevelGemMultiplier, int HardLevelGemMultiplier,
    int SuperHardLevelGemMultiplier, int EndlessLevelGemMultiplier)
{
    public LiveEvent? Find(string? eventId) => ProgressionEvents.Find(one => one.EventID == eventId);

    /// <summary>Highest priority first.</summary>
    public IEnumerable<LiveEvent> OfKind(string archetype) =>
        ProgressionEvents.Where(one => one.EventArchetypeGroup == archetype).OrderByDescending(one => one.Priority);

    public int MultiplierOf(LevelDifficulty difficulty) => difficulty switch
    {
        LevelDifficulty.Hard => HardLevelGemMultiplier,
        LevelDifficulty.SuperHard => SuperHardLevelGemMultiplier,
        _ => NormalLevelGemMultiplier,
    };
}

/// <summary>An event of any kind. Members that only a pass or a competition needs are left out for the others.</summary>
sealed record LiveEvent(
    string EventID, string EventArchetypeGroup, DateTime EventStartTime, DateTime EventEndTime, bool AutoStartEvent, bool CanRepeat,
    int RequiredLevel, int RequiredChapter, List<EventTier> ProgressionEventTiers, List<EventSchedule>? EventSchedules = null,
    int Priority = 0, int EventDuration = 0, List<EventTier>? PremiumEventTiers = null, EventTier? GrandPrize = null,
    int GrandPrizeRepeatPoints = 0, int MaxGroupPlayerCount = 0, int SecondsEndBuffer = 0)
{
    public const string Competition = "Competition";

    public IEnumerable<EventTier> AllTiers => ProgressionEventTiers.Concat(PremiumEventTiers ?? []).Append(GrandPrize).OfType<EventTier>();

    /// <summary>The open window: this week's turn of a schedule or, without a schedule, one that begins now.</summary>
    public (DateTime Start, DateTime End)? WindowAt(DateTime now, RemoteConfig config)
    {
        if (now < EventStartTime || now >= EventEndTime) return null;
        if (EventSchedules is not { Count: > 0 }) return (now, Cut(now.AddSeconds(EventDuration)));
        foreach (var schedule in EventSchedules.Where(schedule => !config.IsOn(schedule.DisableRemoteKey ?? "")))
            if (schedule.TurnAt(now) is var (start, end) && start <= now && now < end) return (start, Cut(end));
        return null;

        DateTime Cut(DateTime end) => end < EventEndTime ? end : EventEndTime;
    }
}

/// <summary>Requirements are cumulative. In a competition, the level points are the last rank that gets the tier, from 0.</summary>
sealed record EventTier(
    string BundleId, int RequiredLevelPoints = 0, int RequiredLevelGemPoints = 0, List<JObject>? EventDecorations = null);

enum RepeatType
{
    NoRepeat = 0,
    Weekly = 1,
}

/// <param name="StartTime">When the first turn starts.</param>
/// <param name="DisableRemoteKey">The remote value that disables the schedule while it is true.</param>
sealed record EventSchedule(DateTime StartTime, DateTime EndTime, RepeatType RepeatType, string? DisableRemoteKey = null)
{
    /// <summary>The last turn that has begun.</summary>
    public (DateTime Start, DateTime End) TurnAt(DateTime now)
    {
        double weeks = RepeatType == RepeatType.Weekly ? Math.Floor((now - StartTime).TotalDays / 7) : 0;
        return (StartTime.AddDays(7 * weeks), EndTime.AddDays(7 * weeks));
    }
}
