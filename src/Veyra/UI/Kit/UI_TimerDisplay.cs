using Larkspur.Localisation;
using Veyra.Core;

namespace Veyra.UI;

/// <summary>Counts down to a moment in server time.</summary>
public sealed class UI_TimerDisplay : SceneBehaviour_Validated
{
    [Authored] UILocLabelBase timerLabel = null!;
    [Authored] AuthoredEvent onTimerComplete = new();

    /// <summary>Whether the time replaces [0] in the label's text, or is the whole text.</summary>
    [Authored] bool substituteString = true;

    DateTime lastTimerUpdate, endTime;
    bool timerCompleteCallbackCalled = true;

    [NotAuthored] public string text
    {
        set
        {
            if (substituteString) timerLabel.SetSubstituteStrings(new LocSubstring(value));
            else timerLabel.SetTextDirectly(value);
        }
    }

    /// <param name="alreadyOver">True skips the callback at the end.</param>
    public void SetEndTime(DateTime endTime, bool alreadyOver = false)
    {
        (this.endTime, timerCompleteCallbackCalled) = (endTime, alreadyOver);
        Refresh(ServerTime.Now);
    }

    public void ClearTimer() => (endTime, lastTimerUpdate, timerCompleteCallbackCalled) = (default, default, true);

    /// <summary>Replaces all earlier listeners.</summary>
    public void SetCompleteCallback(Action onTimerComplete)
    {
        this.onTimerComplete.RemoveAllListeners();
        this.onTimerComplete.AddListener(onTimerComplete);
    }

    protected override void Update()
    {
        if (endTime == default) return;
        var now = ServerTime.Now;
        if (now.Ticks / TimeSpan.TicksPerSecond != lastTimerUpdate.Ticks / TimeSpan.TicksPerSecond) Refresh(now);
    }

    void Refresh(DateTime now)
    {
        lastTimerUpdate = now;
        text = TimeText.Left(endTime - now);
        if (now < endTime || timerCompleteCallbackCalled) return;
        timerCompleteCallbackCalled = true;
        onTimerComplete.Invoke();
    }
}

/// <summary>Formats time spans. Negative ones count as zero.</summary>
public static class TimeText
{
    static readonly LocID daysAndHours = "TimeLeft_DaysHours", days = "#365952049";

    /// <summary>"07:42:18", or "2d 5hr" in the player's language from one day on.</summary>
    public static string Left(TimeSpan time) => time.Days < 1
        ? Hours(time)
        : LocManager.GetTextViaLocHashID(new LocStruct(daysAndHours, [$"{time.Days}", $"{time.Hours}"]));

    /// <summary>"07:42:18", and "71:42:18" beyond a day.</summary>
    public static string Hours(TimeSpan time) => $"{(int)AtLeastNothing(time).TotalHours:00}:{Minutes(time)}";

    /// <summary>"12:40", without the hours.</summary>
    public static string Minutes(TimeSpan time) => AtLeastNothing(time).ToString("mm':'ss");

    /// <summary>As short as possible: "12:40", "1:00:00", and beyond two days "3d".</summary>
    public static string Shortest(TimeSpan time) => time.TotalHours < 1 ? Minutes(time)
        : time.TotalHours <= 48 ? $"{(int)time.TotalHours}:{Minutes(time)}"
        : LocManager.GetTextViaLocHashID(new LocStruct(days, [$"{time.TotalDays:0}"]));

    /// <summary>"Friday, March 6, 2026". The game ships without culture data, so the names come from its own tables.</summary>
    public static string LongDate(DateTime date)
    {
        string weekday = NameAt("Date_Weekdays", (int)date.DayOfWeek), month = NameAt("Date_Months", date.Month - 1);
        return LocManager.GetTextViaLocHashID(new LocStruct(new LocID("Date_Long"), [weekday, month, $"{date.Day}", $"{date.Year}"]));

        static string NameAt(string list, int place) => LocManager.GetTextViaLocHashID(new LocStruct(list)).Split(' ')[place];
    }

    static TimeSpan AtLeastNothing(TimeSpan time) => time > TimeSpan.Zero ? time : TimeSpan.Zero;
}
