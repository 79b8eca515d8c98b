using System.Security.Cryptography;
using Backend.Client;

namespace Backend.Server;

/// <summary>Accounts, from creation to deletion.</summary>
static class Players
{
    const int FriendCodeLength = 8, LongestName = 50;

    /// <summary>No vowels, so that no code spells a word, and no letters that look like digits.</summary>
    const string FriendCodeLetters = "BCDFGHJKMNPQRSTVWXZ";

    /// <summary>What a player has gathered by playing.</summary>
    static readonly string[] progressTables = ["objects", "tickets", "balances", "items", "claims", "mail", "requests"];

    /// <summary>Also sets up the account, so that nothing is lost if the game is killed during its first start.</summary>
    public static void Create(Call call)
    {
        const string Insert = """
            INSERT INTO players (id, created, friend_code, app_version) VALUES (@PlayerId, @created, @code, @AppVersion)
            ON CONFLICT (friend_code) DO NOTHING
            """;
        string code;
        do code = RandomNumberGenerator.GetString(FriendCodeLetters, FriendCodeLength);
        while (call.Sql.Run(Insert, new { call.PlayerId, created = call.RealNow.Stored(), code, call.AppVersion }) == 0);
        SetUp(call);
    }

    /// <summary>Called when a known player logs in.</summary>
    public static void Return(Call call)
    {
        call.Sql.Run("UPDATE players SET app_version = @AppVersion WHERE id = @PlayerId", new { call.AppVersion, call.PlayerId });
        Requests.ForgetOld(call);
        FutureDates.BringBack(call);
    }

    /// <summary>Makes the account like new, except for its logins, friends and developer flag.</summary>
    public static void Reset(Call call)
    {
        foreach (string table in progressTables) call.Sql.Run($"DELETE FROM {table} WHERE player = @PlayerId", new { call.PlayerId });
        call.Sql.Run("DELETE FROM entrants WHERE entrant = @PlayerId", new { call.PlayerId });
        SetLastStreak(call, 0);
        SetUp(call);
    }

    /// <summary>Deletes the player's own rows too. Receipts stay, without an owner, so that none can be used again.</summary>
    public static void Delete(Call call)
    {
        var player = new { call.PlayerId };
        call.Sql.Run("DELETE FROM friends WHERE friend = @PlayerId", player);
        call.Sql.Run("DELETE FROM mail WHERE sender = @PlayerId", player);
        call.Sql.Run("DELETE FROM entrants WHERE entrant = @PlayerId", player);
        call.Sql.Run("DELETE FROM players WHERE id = @PlayerId", player);
    }

    public static AccountInfo Describe(Call call)
    {
        var (created, name, code) = call.Sql.Row<(long, string?, string)>(
            "SELECT created, display_name, friend_code FROM players WHERE id = @PlayerId", new { call.PlayerId })!.Value;
        uint? dollars = call.Core.TotalRMSpend > 0 ? (uint)call.Core.TotalRMSpend / 100 : null;
        var (socialId, appleId) = (Logins.SubjectOf(call, LoginKind.Social), Logins.SubjectOf(call, LoginKind.Apple));
        return new(call.PlayerId, created.AsTime(), name, code, dollars, socialId, appleId);
    }

    public static AccountInfo SetDisplayName(Call call, Arguments args)
    {
        string name = args.Text("displayName", LongestName).Trim();
        if (name.Length == 0) throw new BadArgument("displayName must not be empty.");
        call.Sql.Run("UPDATE players SET display_name = @name WHERE id = @PlayerId", new { name, call.PlayerId });
        return Describe(call);
    }

    /// <summary>The name that others see: the display name or, without one, the character's first name.</summary>
    public static string PublicName(Sql sql, string player)
    {
        if (sql.Text("SELECT display_name FROM players WHERE id = @player", new { player }) is { } chosen) return chosen;
        string first = new CoreData(new SavedObjects(sql, player).Open(SaveKey.CoreData).Json).FirstName;
        first = string.Concat(first.Where(letter => !char.IsControl(letter)).Take(LongestName)).Trim();
        return first.Length > 0 ? first : "?";
    }

    public static string AppVersionOf(Sql sql, string player) =>
        sql.Text("SELECT app_version FROM players WHERE id = @player", new { player }) ?? "";

    public static StatisticsResult GetStatistics(Call call, Arguments args)
    {
        const string IsDev = "isDev";
        var names = args.OptionalTexts("names");
        bool isFlagged = call.IsNamedDeveloper
            || call.Sql.Number("SELECT is_dev FROM players WHERE id = @PlayerId", new { call.PlayerId }) == 1;
        return new(isFlagged && (names.Count == 0 || names.Contains(IsDev)) ? [new(IsDev, 1)] : []);
    }

    public static void FlagAsDeveloper(Call call) =>
        call.Sql.Run("UPDATE players SET is_dev = 1 WHERE id = @PlayerId", new { call.PlayerId });

    /// <summary>The streak returned after the last win. The saved one is 0 while a level is being played.</summary>
    public static int LastStreak(Call call) =>
        (int)call.Sql.Number("SELECT last_streak FROM players WHERE id = @PlayerId", new { call.PlayerId });

    public static void SetLastStreak(Call call, int streak) =>
        call.Sql.Run("UPDATE players SET last_streak = @streak WHERE id = @PlayerId", new { streak, call.PlayerId });

    static void SetUp(Call call)
    {
        call.Core.Begin();
        foreach (string code in Currency.All) call.Inventory.SetBalance(code, call.Content.Rules.StartingBalances.GetValueOrDefault(code));
    }
}
