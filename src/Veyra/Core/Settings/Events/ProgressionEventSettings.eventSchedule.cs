using Larkspur.GameFramework;

namespace Veyra.Core;

public sealed partial class ProgressionEventSettings
{
    /// <summary>A time at which an event runs, once or every week.</summary>
    public sealed class eventSchedule
    {
        const int DaysOfWeek = 7;

        /// <summary>Of the first time.</summary>
        public string startTime = "", endTime = "";

        /// <summary>Whatever else the event wants to know.</summary>
        public string jsonMetadata = "";

        public RepeatType repeatType;

        /// <summary>A remote value that switches the schedule off while it is true.</summary>
        public string disableRemoteKey = "";

        internal bool IsEnabled => string.IsNullOrEmpty(disableRemoteKey)
            || Service.TryGet<IRemoteConfigService>()?.RemoteConfigValueEquals(disableRemoteKey, true, false) != true;

        /// <summary>The latest start that is not after today. Today's may still be some hours ahead.</summary>
        public DateTime GetScheduleCurrentStartTime()
        {
            var first = ServerTime.Parse(startTime);
            if (repeatType != RepeatType.Weekly) return first;
            var today = ServerTime.Now.Date;
            int days = first.DayOfWeek - today.DayOfWeek;
            return today.AddDays(days <= 0 ? days : days - DaysOfWeek) + new TimeSpan(first.Hour, first.Minute, first.Second);
        }

        public DateTime GetScheduleCurrentEndTime() => ServerTime.Parse(endTime) + (GetScheduleCurrentStartTime() - ServerTime.Parse(startTime));

        public DateTime GetScheduleNextStartTime() => GetScheduleCurrentStartTime().AddDays(repeatType == RepeatType.Weekly ? DaysOfWeek : 0);
    }
}
