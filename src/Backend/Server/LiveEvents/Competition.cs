using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <summary>The weekly competition: players in small groups, ranked by the medals of endless levels.</summary>
static partial class Competition
{
    const string BotPrefix = "bot:";

    /// <summary>A player's place in a group, until its prize is claimed.</summary>
    public sealed record Entry(string Group, int Number, DateTime Ends, DateTime Joined);

    /// <param name="Since">When the score was reached. With equal scores, whoever got there first ranks higher.</param>
    public sealed record Entrant(string Id, long Score, DateTime Since);

    public static bool IsUnlocked(Call call) => call.Core.Match3Level > call.Settings.MaxMatch3Level;

    public static Entry? EntryOf(Call call)
    {
        const string Query = """
            SELECT id, number, ends, joined FROM entrants JOIN competitions ON id = competition WHERE entrant = @PlayerId AND claimed = 0
            """;
        return call.Sql.Row<(string, long, long, long)>(Query, new { call.PlayerId }) is var (group, number, ends, joined)
            ? new(group, (int)number, ends.AsTime(), joined.AsTime())
            : null;
    }

    /// <summary>Joins the first group with room in the open window, or opens a new one.</summary>
    public static void TryJoin(Call call)
    {
        if (FindOpenWeek(call) is not var (end, most)) return;
        string group = FindGroup(call, end, most);
        Enter(call, group, call.PlayerId, 0);
        (call.Core.CompetitionGroup, call.Core.CompetitionPoints) = (group, 0);
    }

    /// <summary>Medals count only while the competition is running.</summary>
    public static void AddMedals(Call call, int medals)
    {
        if (medals <= 0 || EntryOf(call) is not { } entry || call.Now >= entry.Ends) return;
        int score = call.Core.CompetitionPoints = checked(call.Core.CompetitionPoints + medals);
        call.Sql.Run(
            "UPDATE entrants SET score = @score, since = @now WHERE competition = @Group AND entrant = @PlayerId",
            new { score, now = call.Now.Stored(), entry.Group, call.PlayerId });
    }

    /// <summary>Ends the player's week, whose medals have counted. The entry stays, so that the others keep their ranks.</summary>
    public static void Leave(Call call, Entry entry)
    {
        Put(call, entry.Group, call.Core.CompetitionPoints, isOpen: false);
        call.Saves.Open(leftWeek).Json.Remove(OwnMedals);
    }

    /// <summary>Rejoins or leaves a week, with this many medals.</summary>
    static void Put(Call call, string group, int medals, bool isOpen)
    {
        (call.Core.CompetitionGroup, call.Core.CompetitionPoints) = isOpen ? (group, medals) : (null, 0);
        call.Sql.Run(
            "UPDATE entrants SET score = @medals, claimed = @claimed WHERE competition = @group AND entrant = @PlayerId",
            new { medals, claimed = isOpen ? 0 : 1, group, call.PlayerId });
    }

    public static void AddBot(Call call, Entry entry, int score) => Enter(call, entry.Group, BotPrefix + Secrets.NewId(), score);

    public static void EndNow(Call call, Entry entry)
    {
        call.Sql.Run("UPDATE competitions SET ends = @now WHERE id = @Group", new { now = call.Now.Stored(), entry.Group });
        call.Core.CompetitionGroup = NameOf(call.Now, entry.Number);
    }

    /// <summary>Best first.</summary>
    public static List<Entrant> Rank(Call call, Entry entry)
    {
        const string Query = "SELECT entrant, score, since FROM entrants WHERE competition = @Group ORDER BY joined, entrant";
        var stored = call.Sql.Rows<(string Id, long Score, long Since)>(Query, new { entry.Group })
            .Select(row => new Entrant(row.Id, row.Score, row.Since.AsTime()));
        var neighbours = call.Friends.Neighbours.Select(neighbour => AsEntrant(neighbour, entry, call.Now));
        return [.. stored.Concat(neighbours).OrderByDescending(entrant => entrant.Score).ThenBy(entrant => entrant.Since)];
    }

    public static JObject DescribeLeaderboard(Call call)
    {
        var entrants = EntryOf(call) is { } entry ? Rank(call, entry) : [];
        return new()
        {
            ["leaderboardEntries"] = new JArray(entrants.Select(entrant =>
                new JObject { ["name"] = NameOf(call, entrant.Id), ["score"] = entrant.Score, ["playerID"] = entrant.Id })),
            ["fetchGroupID"] = call.Core.CompetitionGroup ?? "",
            ["fetchTimestamp"] = call.Now.ToIso(),
        };
    }

    /// <summary>The game reads the competition's end from this name.</summary>
    static string NameOf(DateTime end, long number) => $"{end.ToIso()}#{number}";

    static string NameOf(Call call, string entrant) => entrant.StartsWith(BotPrefix, StringComparison.Ordinal)
        ? "Bot"
        : call.Friends.FindNeighbour(entrant)?.PublicName ?? Players.PublicName(call.Sql, entrant);

    /// <summary>A neighbour earns medals at a constant rate, from when the player joined until the end.</summary>
    static Entrant AsEntrant(Neighbour neighbour, Entry entry, DateTime now)
    {
        var played = (now < entry.Ends ? now : entry.Ends) - entry.Joined;
        long medals = Math.Max(0, played.Ticks) * neighbour.MedalsPerDay / TimeSpan.TicksPerDay;
        return new(neighbour.Id, medals, medals == 0 ? entry.Joined : entry.Joined.AddDays((double)medals / neighbour.MedalsPerDay));
    }

    static (DateTime End, int MostPlayers)? FindOpenWeek(Call call)
    {
        foreach (var one in call.Settings.ProgressionEventSettings.OfKind(LiveEvent.Competition))
            if (one.WindowAt(call.Now, call.Content.RemoteConfig) is var (_, end) && (end - call.Now).TotalSeconds > one.SecondsEndBuffer)
                return (end, one.MaxGroupPlayerCount);
        return null;
    }

    static string FindGroup(Call call, DateTime end, int most)
    {
        const string WithRoom = """
            SELECT id FROM competitions WHERE window_end = @window AND ends > @now
            AND (SELECT COUNT(*) FROM entrants WHERE competition = id) < @most
            AND NOT EXISTS (SELECT 1 FROM entrants WHERE competition = id AND entrant = @PlayerId) ORDER BY number LIMIT 1
            """;
        long window = end.Stored();

        // Everybody who joins in a window locks its first group, so that no group gets a player too many.
        call.Sql.Text("SELECT id FROM competitions WHERE id = @first" + call.Sql.Database.RowLock, new { first = Open(1) });
        return call.Sql.Text(WithRoom, new { window, now = call.Now.Stored(), most, call.PlayerId })
            ?? Open(call.Sql.Number("SELECT MAX(number) FROM competitions WHERE window_end = @window", new { window }) + 1);

        string Open(long number)
        {
            string id = NameOf(end, number);
            call.Sql.Run(
                "INSERT INTO competitions VALUES (@id, @window, @number, @window) ON CONFLICT DO NOTHING", new { id, window, number });
            return id;
        }
    }

    static void Enter(Call call, string group, string entrant, int score) => call.Sql.Run(
        "INSERT INTO entrants (competition, entrant, score, joined, since) VALUES (@group, @entrant, @score, @now, @now)",
        new { group, entrant, score, now = call.Now.Stored() });
}
