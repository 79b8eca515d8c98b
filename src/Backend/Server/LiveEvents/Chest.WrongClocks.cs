using Newtonsoft.Json.Linq;

namespace Backend.Server;

// Undoes what a clock that was ahead or behind did to an event. Two events may have to change places: the running one, and the "other",
// which was the last to end or be interrupted.
partial class Chest
{
    /// <summary>When the event began, by the clock of that time.</summary>
    const string StartTime = "ProgressionEventStartTime";

    /// <summary>How often first class was bought, in this and all earlier passes.</summary>
    const string PremiumCount = "PremiumCount";

    /// <summary>The points won in all events before this one; any won since count for this one. Stored as a negative number.</summary>
    int PointsBefore { get => -json.Int(kind.PointsMember); set => json[kind.PointsMember] = -value; }

    int PointsInAll => checked(PointsBefore + Points);

    /// <summary>Switches to the event that the current time belongs to.</summary>
    public void BringBack()
    {
        if (Event is { } old) json[StartTime] ??= call.Claims.Find(RunsClaim + old.EventID)?.Made.ToIso();      // missing from old saves
        var other = call.Saves.Open(kind.Other);
        var (began, othersStart) = (json.Time(StartTime), other.Json.Time(StartTime));
        if (!call.IsAhead(othersStart))
        {
            if (othersStart > began)
            {
                // Either a clock that was behind interrupted the other event, and is right again. Or a clock that was ahead began it too
                // early, and time has passed since: then a different event is running by now.
                if (IsIdle || HasEnded) Exchange(other);
                else GiveUpOther();
            }
            else if ((IsIdle || call.IsAhead(began)) && call.IsAhead(other.Json.Time(EndTime)))
            {
                Exchange(other);        // ended by a clock that was ahead
            }
        }
        if (Event is { } one) FitEnd(one, json.Time(StartTime));
        if (json.Time(CooldownTime) > EndOfCooldown) json[CooldownTime] = EndOfCooldown.ToIso();
    }

    /// <summary>Resumes the other event, with everything won and bought since it began.</summary>
    void Exchange(SavedObject other)
    {
        var (next, points, premiums, decorations) = (other.Json, PointsInAll, json.Int(PremiumCount), json[Decorations]);
        other.Replace(new JObject(json));
        json.ReplaceAll(next.Properties());
        json[Decorations] = decorations;
        Points = points - PointsBefore;
        if (premiums > json.Int(PremiumCount)) (IsPremium, json[PremiumCount]) = (true, premiums);
    }

    /// <summary>Discards the other event. If it was interrupted, first class bought for it carries over to the next pass.</summary>
    void GiveUpOther()
    {
        var other = call.Saves.Open(kind.Other).Json;
        if (call.IsAhead(other.Time(EndTime)) && other.Flag(Premium)) call.Inventory.Grant(ClaimPremiumSeasonPass.Item);
        call.Saves.Delete(kind.Other);
    }

    /// <summary>Ends the event with its window or, if the clock is before its start, no later than one window's length from now.</summary>
    void FitEnd(LiveEvent one, DateTime began)
    {
        if (one.WindowAt(began, call.Content.RemoteConfig) is not var (start, end)) return;
        if (call.IsAhead(began))
        {
            if (call.Now + (end - start) is var latest && json.Time(EndTime) > latest) json[EndTime] = latest.ToIso();
            return;
        }
        if (json.Time(EndTime) < end) json[EndTime] = end.ToIso();
        call.Claims.Set(RunsClaim + one.EventID, new(1, began));
    }
}
