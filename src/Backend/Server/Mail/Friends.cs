using Backend.Client;
using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <summary>A player's friends, among them the neighbours from the story, and when each was last given or asked for a life.</summary>
sealed class Friends(Call call)
{
    const int Most = 100;

    /// <summary>A neighbour has a row only once a life was given or asked for.</summary>
    Dictionary<string, (long? Gift, long? Request)> Rows => field ??= call.Sql
        .Rows<(string Friend, long? Gift, long? Request)>(
            "SELECT friend, last_gift, last_request FROM friends WHERE player = @PlayerId ORDER BY friend", new { call.PlayerId })
        .ToDictionary(row => row.Friend, row => (row.Gift, row.Request));

    List<string> PlayerIds => field ??= FriendsOf(call.PlayerId);

    public IReadOnlyList<Neighbour> Neighbours => call.Options.Neighbours ? call.Content.Neighbours : [];

    public Neighbour? FindNeighbour(string id) => Neighbours.FirstOrDefault(neighbour => neighbour.Id == id);

    public bool Contains(string id) => FindNeighbour(id) != null || PlayerIds.Contains(id);

    /// <summary>The friend's id in an argument. Refuses the call if the two aren't friends.</summary>
    public string Named(Arguments args, string name) =>
        args.Text(name) is var id && Contains(id) ? id : throw new Refusal(Reason.NotFriends, $"{id} is no friend.");

    public List<FriendInfo> Describe() =>
    [
        .. PlayerIds.Select(id => new FriendInfo(id, Players.PublicName(call.Sql, id))),
        .. Neighbours.Select(neighbour => new FriendInfo(neighbour.Id, neighbour.PublicName, SocialId: neighbour.Id)),
    ];

    /// <summary>Makes the two players friends at once.</summary>
    public FriendInfo Add(string friendCode)
    {
        var guesses = HourlyLimit.WrongCodes(call);
        string code = friendCode.Trim().ToUpperInvariant();
        string query = "SELECT id FROM players WHERE friend_code = @code" + call.Sql.Database.RowLock;
        if (guesses.IsReached || call.Sql.Text(query, new { code }) is not { } friend)
        {
            guesses.Count();
            throw new ApiFailure(ApiErrorCode.InvalidRequest, "Nobody has this friend code.") { KeepsChanges = true };
        }
        if (friend == call.PlayerId) throw new BadArgument("This is the player's own friend code.");
        if (!PlayerIds.Contains(friend) && Math.Max(PlayerIds.Count, FriendsOf(friend).Count) >= Most)
            throw new BadArgument($"Nobody has more than {Most} friends.");

        call.Sql.Run(
            "INSERT INTO friends (player, friend) VALUES (@PlayerId, @friend), (@friend, @PlayerId) ON CONFLICT DO NOTHING",
            new { call.PlayerId, friend });
        return new(friend, Players.PublicName(call.Sql, friend));
    }

    /// <returns>False if the last one to this friend is too recent.</returns>
    public bool TryNoteGift(string friend) => Rows.GetValueOrDefault(friend) is var row && HasRecharged(row.Gift)
        && Write(friend, call.Now.Stored(), row.Request);

    /// <inheritdoc cref="TryNoteGift"/>
    public bool TryNoteRequest(string friend) => Rows.GetValueOrDefault(friend) is var row && HasRecharged(row.Request)
        && Write(friend, row.Gift, call.Now.Stored());

    public JObject DescribeGiftedLives()
    {
        var (gifted, requested) = (new JObject(), new JObject());
        foreach (var (friend, last) in Rows)
        {
            if (last.Gift is { } gift) gifted[friend] = gift.AsTime().UnixSeconds();
            if (last.Request is { } request) requested[friend] = request.AsTime().UnixSeconds();
        }
        return new() { ["giftedTimestamps"] = gifted, ["requestedTimestamps"] = requested };
    }

    List<string> FriendsOf(string player) => call.Sql.Rows<string>(
        "SELECT friend FROM friends JOIN players ON id = friend WHERE player = @player ORDER BY friend", new { player });

    bool HasRecharged(long? last) =>
        last == null || call.HasWaited(last.Value.AsTime(), TimeSpan.FromSeconds(call.Settings.LivesSettings.GiftLifeToFriendRechargeTime));

    bool Write(string friend, long? gift, long? request)
    {
        const string Statement = """
            INSERT INTO friends VALUES (@PlayerId, @friend, @gift, @request)
            ON CONFLICT (player, friend) DO UPDATE SET last_gift = @gift, last_request = @request
            """;
        Rows[friend] = (gift, request);
        return call.Sql.Run(Statement, new { call.PlayerId, friend, gift, request }) == 1;
    }
}
