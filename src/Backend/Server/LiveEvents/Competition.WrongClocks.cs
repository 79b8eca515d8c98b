namespace Backend.Server;

// What a clock that was ahead or behind has done to the player's week, and how that is undone.
partial class Competition
{
    /// <summary>Of the present week's medals, those that stay there when the player goes.</summary>
    const string OwnMedals = "OtherMedals";

    /// <summary>The week that was left because the clock was before it, until the clock has passed its joining.</summary>
    static readonly SaveKey leftWeek = new(SaveKey.Private, "Competition");

    /// <summary>Finds the week in whose time the clock is. Medals go along.</summary>
    public static void BringBack(Call call)
    {
        const string Group = "Group", Joined = "Joined";
        var (entry, left) = (EntryOf(call), call.Saves.Open(leftWeek).Json);
        int own = left.Int(OwnMedals), along = call.Core.CompetitionPoints - own;

        // After another week was paid, time has gone on: the next is paid too, before the player goes back.
        if (entry != null && call.HasWaited(entry.Ends, TimeSpan.Zero) && !left.ContainsKey(OwnMedals)) return;
        if (left.Text(Group) is { } group && !call.IsAhead(left.Time(Joined)))
        {
            // The clock was right when that week was joined, and behind since.
            if (entry != null) Put(call, entry.Group, own, isOpen: false);
            Put(call, group, along, isOpen: true);
            call.Saves.Delete(leftWeek);
        }
        else if (entry == null) TryReturn(call);
        else if (call.IsAhead(entry.Joined) && FindOpenWeek(call) != null)
        {
            // The clock was ahead when this week was joined, or is behind now: time will tell.
            Put(call, entry.Group, own, isOpen: false);
            if (!TryReturn(call)) TryJoin(call);
            if (!left.ContainsKey(Group)) (left[Group], left[Joined]) = (entry.Group, entry.Joined.ToIso());
            left[OwnMedals] = call.Core.CompetitionPoints;
            AddMedals(call, along);
        }
    }

    /// <summary>Takes up a week again whose prize was claimed before its end.</summary>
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
