using Larkspur.GameFramework;
using Larkspur.Utilities;
using Newtonsoft.Json;

namespace Veyra.Core;

public sealed partial class ProgressionEventSettings
{
    /// <summary>One event. It runs from its start to its end, or only by its schedules in between.</summary>
    [JsonConverter(typeof(ReferenceJSONConverter))]
    public partial class ProgressionEvent
    {
        /// <summary>Whether it starts without being asked.</summary>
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

        /// <summary>Which event comes first where several could start.</summary>
        public int Priority;

        public bool HasNarrative;
        public bool CanRepeat;

        /// <summary>How the event looks in its popup, at home and at the end of a level.</summary>
        public AddressablePathReference? PopupStyleTemplate, HubStyleTemplate, EORStyleTemplate;

        public List<EventDecoration>? eventDecorations;

        /// <summary>How far a player has to be to join.</summary>
        public int RequiredLevel;
        public int RequiredChapter = 2;

        /// <summary>What has to pass before it comes again; -1 for nothing.</summary>
        public int RepeatSecondsCooldown = -1;
        public int RepeatMatch3Cooldown = -1;
        public int RepeatWeekDay = -1;

        /// <summary>Another event that has to be complete as well.</summary>
        public string ExtraCompletionCheckEventID = "";

        public List<eventSchedule> EventSchedules = [];

        /// <summary>The schedule that runs now, by its place in the list; -1 for none.</summary>
        [JsonIgnore]
        public int CurrentEventScheduleID
        {
            get
            {
                if (EventSchedules is not { Count: > 0 }) return -1;
                var now = ServerTime.Now;
                return EventSchedules.FindIndex(one => one.IsEnabled && one.GetScheduleCurrentStartTime() <= now && now <= one.GetScheduleCurrentEndTime());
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
            Service.Get<IServerService>().User is var user && user.CurrentMatch3Level >= RequiredLevel && user.CurrentMainStoryChapter >= RequiredChapter;
    }
}
