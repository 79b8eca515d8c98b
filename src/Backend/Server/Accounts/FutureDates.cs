using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <summary>
/// Corrects dates that were stored while the clock was ahead. Otherwise, every wait that began then would last until that date: a game once
/// started in the wrong year would give no presents, hearts or events until then. And what ended then isn't really over.
/// </summary>
static class FutureDates
{
    /// <summary>Restarts every wait that began in the future, unless it is the current time that can't be right.</summary>
    public static void BringBack(Call call)
    {
        if (call.Now < call.Options.EarliestTime) return;
        BringBackEvents(call);      // needs the claims, which change next

        var times = new { call.PlayerId, now = call.Now.Stored(), latest = LatestArrival(call).Stored() };
        call.Sql.Run("UPDATE claims SET made = @now WHERE player = @PlayerId AND made > @now", times);
        call.Sql.Run("UPDATE friends SET last_gift = @now WHERE player = @PlayerId AND last_gift > @now", times);
        call.Sql.Run("UPDATE friends SET last_request = @now WHERE player = @PlayerId AND last_request > @now", times);
        call.Sql.Run(
            "UPDATE mail SET expires = expires - arrives + @now, arrives = @now WHERE player = @PlayerId AND arrives > @latest", times);

        if (call.Saves.Open(SaveKey.SecondaryData).Json["DailyReward"] is not JObject presents) return;
        foreach (string taken in presents.Properties().Select(member => member.Name).Where(name => name.EndsWith("UTC")).ToList())
            if (presents.Time(taken) > call.Now) presents[taken] = call.Now.ToIso();
    }

    /// <summary>Also called before any event ends: the clock may have been corrected since the login.</summary>
    public static void BringBackEvents(Call call)
    {
        if (call.Now < call.Options.EarliestTime) return;
        Competition.BringBack(call);
        foreach (var kind in EventKind.All) new Chest(call, kind).BringBack();
    }

    /// <summary>A neighbour's answer is stored at once, but is meant to arrive later.</summary>
    static DateTime LatestArrival(Call call) =>
        call.Now.AddMinutes(call.Friends.Neighbours.Select(neighbour => neighbour.AnswersAfterMinutes).DefaultIfEmpty().Max());
}
