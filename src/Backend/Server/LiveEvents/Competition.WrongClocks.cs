namespace Backend.Server;

// Undoes what a clock that was ahead or behind did to the player's week.
partial class Competition
{
    /// <summary>How many of the current week's medals stay in it when the player leaves.</summary>
    const string OwnMedals = "OtherMedals";

    /// <summary>The week that was left because the clock was before it, until the clock passes the time when it was joined.</summary>
    static readonly SaveKey leftWeek = new(SaveKey.Private, "Competition");

    /// <summary>Switches to the week that the current time belongs to, and takes the medals along.</summary>
    public static void BringBack(Call call)
    {
        const string Group = "Group", Joined = "Joined";
        var (entry, left) = (EntryOf(call), call.Saves.Open(leftWeek).Json);
        int own = left.Int(OwnMedals), along = call.Core.CompetitionPoints - own;

        // If another week has been paid, time has moved on: this one is paid too, before the player goes back.
        if (entry != null && call.HasWaited(entry.Ends, TimeSpan.Zero) && !left.ContainsKey(OwnMedals)) return;
        if (entry == null && left.Text(Group) is { } past && IsOver(call, past))
        {
            // All its medals went along and have been paid, so there is nothing to go back for.
            call.Saves.Delete(leftWeek);
            left = [];
        }
        if (left.Text(Group) is { } group && !call.IsAhead(left.Time(Joined)))
        {
            // The clock was right when the player joined that week, and fell behind later.
            if (entry != null) Put(call, entry.Group, own, isOpen: false);
            Put(call, group, along, isOpen: true);
            call.Saves.Delete(leftWeek);
        }
        else if (entry == null) TryReturn(call);
        else if (call.IsAhead(entry.Joined) && FindOpenWeek(call) != null)
        {
            // Either the clock was ahead when the player joined this week, or it is behind now. Time will tell.
            Put(call, entry.Group, own, isOpen: false);
            if (!TryReturn(call)) TryJoin(call);
            if (!left.ContainsKey(Group)) (left[Group], left[Joined]) = (entry.Group, entry.Joined.ToIso());
            left[OwnMedals] = call.Core.CompetitionPoints;
            AddMedals(call, along);
        }
    }

    static bool IsOver(Call call, string group) =>
        call.HasWaited(call.Sql.Number("SELECT ends FROM competitions WHERE id = @group", new { group }).AsTime(), TimeSpan.Zero);

    /// <summary>Rejoins a week whose prize was claimed before it ended.</summary>
    static bool TryReturn(Call call)
    {
        const string Query = """
            SELECT id, score FROM entrants JOIN competitions ON id = competition
            WHERE entrant = @PlayerId AND claimed = 1 AND joined <= @now AND ends > @now + 60000
            """;
        if (call.Sql.Row<(string, long)>(Query, new { call.PlayerId, now = call.Now.Stored() }) is not var (group, score)) return false;
        Put(call, group, (int)score, isOpen: true);
        return true;
    }
}
