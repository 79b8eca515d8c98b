using System.Globalization;
using Larkspur.GameFramework;
using Larkspur.Utilities;
using Newtonsoft.Json;
using Veyra.Match3;
using Veyra.Server;

namespace Veyra.Core;

/// <summary>The live events: when they run, who may join and what they give.</summary>
public sealed class ProgressionEventSettings
{
    [Authored, JsonProperty] List<ProgressionEvent> progressionEvents = [];

    /// <summary>Seconds between two events.</summary>
    public int ProgressionEventCooldownSeconds = 86400;

    /// <summary>Event gems for each collected piece, by the level's difficulty.</summary>
    public int normalLevelGemMultiplier = 1;
    public int HardLevelGemMultiplier = 3;
    public int SuperHardLevelGemMultiplier = 5;
    public int EndlessLevelGemMultiplier = 3;

    [JsonIgnore] public IReadOnlyList<ProgressionEvent> ProgressionEvents => progressionEvents;

    public ProgressionEvent? FindEvent(string eventID) => progressionEvents.Find(one => one.EventID == eventID);

    /// <param name="difficulty">The level's <see cref="Match3Level.Match3LevelDifficulty"/> as a number.</param>
    public int GetDifficultyMultiplier(int difficulty, bool isEndless)
    {
        if (isEndless) return EndlessLevelGemMultiplier;
        return (Match3Level.Match3LevelDifficulty)difficulty switch
        {
            Match3Level.Match3LevelDifficulty.hard => HardLevelGemMultiplier,
            Match3Level.Match3LevelDifficulty.superHard => SuperHardLevelGemMultiplier,
            _ => normalLevelGemMultiplier,
        };
    }

    const string NotSetUp = "Progression event server settings not setup! Event";

    /// <exception cref="InvalidOperationException">Something is missing; the message names the first fault.</exception>
    public void Validate()
    {
        if (progressionEvents is not { Count: > 0 }) throw new InvalidOperationException("No progression events defined!");
        foreach (var one in progressionEvents)
        {
            if (one.ProgressionEventTiers is not { Count: > 0 } tiers)
                throw new InvalidOperationException($"{NotSetUp} is missing reward tiers!");
            if (string.IsNullOrEmpty(one.EventID)) throw new InvalidOperationException($"{NotSetUp} is missing event ID!");
            foreach (var tier in tiers) Validate(one.EventID, tier);
        }
    }

    static void Validate(string eventID, ProgressionEventTier? tier)
    {
        if (tier is null) throw new InvalidOperationException($"{NotSetUp} '{eventID}' tier is null!");
        if (string.IsNullOrEmpty(tier.BundleId)) throw new InvalidOperationException($"{NotSetUp} '{eventID}' tier is missing bundle ID!");
        if (Service.TryGet<IServerService>() is { } server && server.GetCatalogItemLocal(tier.BundleId) is null)
            throw new InvalidOperationException(
                $"{NotSetUp} '{eventID}' tier's bundle item is missing from the Backend catalog: '{tier.BundleId}'");
    }

    /// <summary>Players compete in small groups.</summary>
    public sealed class CompetitionModeEvent : ProgressionEvent
    {
        public int MaxGroupPlayerCount;

        /// <summary>For how many seconds before the end players can no longer join.</summary>
        public int SecondsEndBuffer = 600;
    }

    /// <summary>A room decoration that a tier of a live event gives.</summary>
    public struct EventDecoration
    {
        public HubWorldEnvironments enviromentType;
        public int environmentIndex;
        public int decorationSlotID;
        public int decorationHash;
    }

    /// <summary>The pieces that carry an event's points in a level.</summary>
    public enum InLevelProgressionPointType
    {
        Red = 0,
        Pink = 1,
        Purple = 2,
        Green = 3,
        Blue = 4,
        Orange = 5,
        Yellow = 6,
        Gavel = 7,
        Cap = 8,
        Lipstick = 9,
        Rainbow = 10,
    }

    /// <summary>The scene that a tier plays, if any.</summary>
    public sealed class NarrativeSceneInfo
    {
        public AddressablePathReference? NarrativeScene;
    }

    /// <summary>One event. It runs from its start to its end, or only during its schedules within that time.</summary>
    [JsonConverter(typeof(ReferenceJSONConverter))]
    public class ProgressionEvent
    {
        /// <summary>Whether it starts automatically.</summary>
        public bool AutoStartEvent = true;

        public string EventID = "";

        /// <summary>Times are written as in 2026-01-31T18:00:00Z.</summary>
        public string EventStartTime = "2022-06-22T14:48:00Z";
        public string EventEndTime = "2022-06-25T14:48:00Z";

        public List<ProgressionEventTier>? ProgressionEventTiers;
        public string EventArchetypeGroup = "ProgressionEvent";
        public EventThemes Theme;

        /// <summary>How long one run takes.</summary>
        public int EventDuration;

        /// <summary>Which event takes precedence if several could start.</summary>
        public int Priority;

        public bool HasNarrative;
        public bool CanRepeat;

        /// <summary>How the event looks in its popup, at home and at the end of a level.</summary>
        public AddressablePathReference? PopupStyleTemplate, HubStyleTemplate, EORStyleTemplate;

        public List<EventDecoration>? eventDecorations;

        /// <summary>How far the player must have come to join.</summary>
        public int RequiredLevel;
        public int RequiredChapter = 2;

        /// <summary>What must pass before the event repeats; -1 for nothing.</summary>
        public int RepeatSecondsCooldown = -1;
        public int RepeatMatch3Cooldown = -1;
        public int RepeatWeekDay = -1;

        /// <summary>Another event that must be complete as well.</summary>
        public string ExtraCompletionCheckEventID = "";

        public List<eventSchedule> EventSchedules = [];

        /// <summary>The index of the schedule that is running; -1 for none.</summary>
        [JsonIgnore]
        public int CurrentEventScheduleID
        {
            get
            {
                if (EventSchedules is not { Count: > 0 }) return -1;
                var now = ServerTime.Now;
                return EventSchedules.FindIndex(
                    one => one.IsEnabled && one.GetScheduleCurrentStartTime() <= now && now <= one.GetScheduleCurrentEndTime());
            }
        }

        [JsonIgnore]
        public bool EventTimeWindowActive
        {
            get
            {
                var now = ServerTime.Now;
                return ServerTime.Parse(EventStartTime) <= now && now <= ServerTime.Parse(EventEndTime)
                    && (EventSchedules is not { Count: > 0 } || CurrentEventScheduleID != -1);
            }
        }

        /// <summary>Whether the player has come far enough to join.</summary>
        [JsonIgnore]
        public bool EventMinimumRequirementsMet =>
            Service.Get<IServerService>().User is var user && user.CurrentMatch3Level >= RequiredLevel
                && user.CurrentMainStoryChapter >= RequiredChapter;

        public enum EventThemes
        {
            Standard = 0,
            HarvestFest = 1,
            StandardNoNarrative = 2,
            Halloween = 3,
            Winter = 4,
            Christmas = 5,
            Cascade = 6,
            SeasonPass = 7,
        }
    }

    /// <summary>Empty, but servers still send it.</summary>
    public sealed class ProgressionEventArchetypes;

    /// <summary>A step of an event, and its rewards.</summary>
    public sealed class ProgressionEventTier
    {
        /// <summary>The bundle in the server's catalogue that the player gets.</summary>
        public string BundleId = "";

        public int RequiredLevelPoints, RequiredLevelGemPoints;
        public NarrativeSceneInfo NarrativeSceneInfo = new();
        public List<EventDecoration>? eventDecorations;
    }

    public enum RepeatType { NoRepeat = 0, Weekly = 1 }

    /// <summary>A season, which has a second row of rewards for those who pay.</summary>
    public sealed class SeasonPassEvent : ProgressionEvent
    {
        public List<ProgressionEventTier>? PremiumEventTiers;

        /// <summary>How many tiers lie between two reminders to buy the pass.</summary>
        public int PurchaseReminderTierCooldown = 5;

        /// <summary>Points for each further grand prize.</summary>
        public int GrandPrizeRepeatPoints;

        public ProgressionEventTier? GrandPrize;
    }

    /// <summary>A time at which an event runs, once or every week.</summary>
    public sealed class eventSchedule
    {
        const int DaysOfWeek = 7;

        /// <summary>Of the first run.</summary>
        public string startTime = "", endTime = "";

        /// <summary>Any other data for the event.</summary>
        public string jsonMetadata = "";

        public RepeatType repeatType;

        /// <summary>The key of a remote value that disables the schedule while it is true.</summary>
        public string disableRemoteKey = "";

        internal bool IsEnabled => string.IsNullOrEmpty(disableRemoteKey)
            || Service.TryGet<IRemoteConfigService>()?.RemoteConfigValueEquals(disableRemoteKey, true, false) != true;

        /// <summary>The latest start up to today. Today's may still be some hours away.</summary>
        public DateTime GetScheduleCurrentStartTime()
        {
            var first = ServerTime.Parse(startTime);
            if (repeatType != RepeatType.Weekly) return first;
            var today = ServerTime.Now.Date;
            int days = first.DayOfWeek - today.DayOfWeek;
            return today.AddDays(days <= 0 ? days : days - DaysOfWeek) + new TimeSpan(first.Hour, first.Minute, first.Second);
        }

        public DateTime GetScheduleCurrentEndTime() =>
            ServerTime.Parse(endTime) + (GetScheduleCurrentStartTime() - ServerTime.Parse(startTime));

        public DateTime GetScheduleNextStartTime() =>
            GetScheduleCurrentStartTime().AddDays(repeatType == RepeatType.Weekly ? DaysOfWeek : 0);
    }
}

/// <summary>The server's clock, and the time format of the settings.</summary>
static class ServerTime
{
    public static DateTime Now => Service.Get<IServerService>().Server.ServerTimeUTCNow;

    /// <summary>Reads a time such as 2026-01-31T18:00:00Z. Without a zone it is UTC.</summary>
    public static DateTime Parse(string time) =>
        DateTime.Parse(time, CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal | DateTimeStyles.AssumeUniversal);
}
