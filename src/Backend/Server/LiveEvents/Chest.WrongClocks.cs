using Newtonsoft.Json.Linq;

namespace Backend.Server;

// What a clock that was ahead or behind has done to an event, and how that is undone. Two events may have to change places: the one that
// runs, and the other, which was ended or interrupted last.
partial class Chest
{
    /// <summary>When the event began, by the clock of that time.</summary>
    const string StartTime = "ProgressionEventStartTime";

    /// <summary>How often first class was bought, in this and all earlier passes.</summary>
    const string PremiumCount = "PremiumCount";

    /// <summary>What was won in all events before this one. All that was won since counts for it. Stored with a minus.</summary>
    int PointsBefore { get => -json.Int(kind.PointsMember); set => json[kind.PointsMember] = -value; }

    int PointsInAll => checked(PointsBefore + Points);

    /// <summary>Finds the event in whose time the clock is.</summary>
    public void BringBack()
    {
        if (Event is { } old) json[StartTime] ??= call.Claims.Find(RunsClaim + old.EventID)?.Made.ToIso();      // lacking in old saves
        var other = call.Saves.Open(kind.Other);
        var (began, othersStart) = (json.Time(StartTime), other.Json.Time(StartTime));
        if (!call.IsAhead(othersStart))
        {
            if (othersStart > began)
            {
                // A clock that was behind has interrupted the other, and is right again. Or one that was ahead has begun it too early, and
                // time has passed since: then another runs by now.
                if (IsIdle || HasEnded) Exchange(other);
                else GiveUpOther();
            }
            else if ((IsIdle || call.IsAhead(began)) && call.IsAhead(other.Json.Time(EndTime)))
            {
                Exchange(other);        // a clock that was ahead has ended it
            }
        }
        if (Event is { } one) FitEnd(one, json.Time(StartTime));
        if (json.Time(CooldownTime) > EndOfCooldown) json[CooldownTime] = EndOfCooldown.ToIso();
    }

    /// <summary>Goes on with the other event, with all that was won and bought since it began.</summary>
    void Exchange(SavedObject other)
    {
        var (next, points, premiums, decorations) = (other.Json, PointsInAll, json.Int(PremiumCount), json[Decorations]);
        other.Replace(new JObject(json));
        json.ReplaceAll(next.Properties());
        json[Decorations] = decorations;
        Points = points - PointsBefore;
        if (premiums > json.Int(PremiumCount)) (IsPremium, json[PremiumCount]) = (true, premiums);
    }

    /// <summary>Forgets the other event. If it was interrupted, first class that was bought for it waits for the next pass.</summary>
    void GiveUpOther()
    {
        var other = call.Saves.Open(kind.Other).Json;
        if (call.IsAhead(other.Time(EndTime)) && other.Flag(Premium)) call.Inventory.Grant(ClaimPremiumSeasonPass.Item);
        call.Saves.Delete(kind.Other);
    }

    /// <summary>Ends it with its window, or in time for a clock that is before its beginning.</summary>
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
