using System.Collections.Concurrent;
using System.Security.Cryptography;

namespace Backend.Tests;

/// <summary>A database that outlives its server, or is shared by two.</summary>
public sealed class DatabaseTests : IDisposable
{
    readonly TestDatabase place = new();
    readonly ConcurrentQueue<string> errors = new();

    public void Dispose()
    {
        place.Dispose();
        Assert.Empty(errors);
    }

    EmbeddedTransport Start(Action<Action>? start = null)
    {
        var options = ServerOptions.Embedded with { LogError = errors.Enqueue, Clock = () => new(2026, 1, 5, 12, 0, 0, DateTimeKind.Utc) };
        return new(new(place.Open(), ServerTest.Content, options), start ?? (work => work()));
    }

    SqliteDatabase OpenGame() => SqliteDatabase.OpenSavedGame(place.FilePath, _ => { }, isInUse: true);

    [Fact]
    public void Pending_calls_are_completed_in_order_when_the_game_quits()
    {
        bool isStalled = false;
        Player player;
        using (var server = Start(work => (isStalled ? null : work)?.Invoke()))
        {
            player = new(server);
            isStalled = true;
            for (int level = 1; level <= 5; level++) Assert.False(player.Call("CompleteMatch3Level", player.WinOf(level)).IsCompleted);
        }
        using var restarted = Start();
        var again = new Player(restarted, player.Secret);
        Assert.Equal((6, 450), ((int)again.Core["Match3Level"]!, again.Coins));
    }

    [Fact]
    public async Task Concurrent_copies_of_a_game_are_paid_once_and_cannot_overdraw()
    {
        using EmbeddedTransport one = Start(), other = Start();
        var first = new Player(one);
        Player[] copies = [first, new(other, first.Secret), new(one, first.Secret), new(other, first.Secret)];
        await Task.WhenAll(copies.Select(copy => Task.Run(() =>
        {
            for (int level = 1; level <= 8; level++)
            {
                copy.Refusal("PurchaseItem", new { itemId = "booster_stapler", currencyCode = "GM", amount = 1 });
                copy.Run("CompleteMatch3Level", copy.WinOf(level));
            }
        })));
        Assert.Equal((600, 8, 0, 4), (first.Coins, first.Stars, first.Credits, first.CountOf("booster_stapler")));
    }

    [Fact]
    public async Task Players_joining_at_the_same_time_never_overfill_a_competition_group()
    {
        using EmbeddedTransport one = Start(), other = Start();
        one.Server.Options = one.Server.Options with { EverybodyIsDeveloper = true };
        var secrets = Enumerable.Range(0, 24).Select(_ => new Player(one)).Select(player =>
        {
            player.Save("CoreData", new { Match3Level = ServerTest.LastLevel + 1 });
            return player.Secret;
        });

        // Each has its own transport, as a shared one would make them take turns.
        GameServer[] servers = [one.Server, other.Server];
        var players = secrets.Select((secret, at) => new Player(new EmbeddedTransport(servers[at % 2], work => work()), secret));
        var joins = players.ToList().Select(player => Task.Run(() => (string)player.Run("JoinCompetition")["coreData"]!["CMGroup"]!));
        Assert.Equal([4, 20], (await Task.WhenAll(joins)).CountBy(group => group).Select(group => group.Value).Order());
    }

    [Fact]
    public void Formerly_free_furniture_stays_with_players_who_had_started_its_task()
    {
        string secret;
        using (var server = Start())
        {
            var player = new Player(server);
            secret = player.Secret;
        }
        using (var database = place.Open())
            database.InTransaction(sql => sql.Run("""
                INSERT INTO claims SELECT id, 'task:Task_Home2_Couch', 1, 5 FROM players;
                INSERT INTO claims SELECT id, 'task:Task_Office1_Desk', 1, 5 FROM players;
                INSERT INTO claims SELECT id, 'task:Task_Home3_TV', 1, 5 FROM players;
                INSERT INTO items SELECT 'bought', id, 'ENV_APT03_V01_TV', NULL, 5, NULL FROM players;
                DELETE FROM migrations WHERE number = 2;
                """));
        using var updated = Start();
        string[] owned = [.. new Player(updated, secret).Inventory.Inventory!.Select(item => item.ItemId!).Order()];
        Assert.Equal(["ENV_APT02_V01_Couch", "ENV_APT03_V01_TV"], owned);
    }

    [Fact]
    public void A_database_from_a_newer_version_is_refused()
    {
        using (var database = place.Open()) database.InTransaction(sql => sql.Run("INSERT INTO migrations VALUES (999)"));
        Assert.Contains("newer version", Assert.Throws<DatabaseException>(place.Open).Message);
    }

    [Theory]
    [InlineData("newer", "newer version"), InlineData("foreign", "another program"), InlineData("text", "is damaged")]
    [InlineData("cut", "is damaged"), InlineData("overwritten", "is damaged")]
    public void An_unusable_database_file_is_named_in_the_error_and_left_unchanged(string harm, string words)
    {
        string path = place.FilePath;
        using (var database = SqliteDatabase.Open(path))
        {
            if (harm == "newer") database.InTransaction(sql => sql.Run("INSERT INTO migrations VALUES (999)"));
            if (harm == "foreign") database.InTransaction(sql => sql.Run("DROP TABLE migrations"));
        }
        byte[] bytes = File.ReadAllBytes(path);
        if (harm == "text") bytes = "Dear diary, today I kept my notes in the wrong file."u8.ToArray();
        if (harm == "cut") bytes = bytes[..(bytes.Length / 2)];
        if (harm == "overwritten") Array.Fill(bytes, (byte)0xAB, 3 * 4096, 4096);
        File.WriteAllBytes(path, bytes);

        string message = Assert.Throws<DatabaseException>(() => SqliteDatabase.Open(path)).Message;
        Assert.Contains(words, message);
        Assert.Contains(path, message);
        Assert.Equal(bytes, File.ReadAllBytes(path));
    }

    [Theory]
    [InlineData("UPDATE objects SET json = '{\"SaveVersion\":3,' WHERE name = 'CoreData'")]
    [InlineData("UPDATE objects SET store = 'nbjects'")]
    [InlineData("UPDATE logins SET kind = 'dewice'"), InlineData("ALTER TABLE players RENAME friend_code TO friend_cnde")]
    public void An_unplayable_saved_game_is_refused_and_its_file_and_log_stay_unchanged(string harm)
    {
        string path = place.FilePath, left = path + "-left";
        string[] files = [left, left + "-wal"];
        try
        {
            using (var database = SqliteDatabase.Open(path))
            {
                _ = new Player(new EmbeddedTransport(new(database, ServerTest.Content, ServerOptions.Embedded), work => work()));
                CopyAsLeftByAKill();
                Open().Dispose();
                database.InTransaction(sql => sql.Run(harm));
                CopyAsLeftByAKill();
            }
            var before = files.Select(File.ReadAllBytes).ToList();
            Assert.Contains("is damaged", Assert.Throws<DatabaseException>(Open).Message);
            Assert.Equal(before, files.Select(File.ReadAllBytes));
        }
        finally { Array.ForEach([.. files, left + "-shm"], File.Delete); }

        void CopyAsLeftByAKill()
        {
            File.Copy(path, left, overwrite: true);
            File.Copy(path + "-wal", left + "-wal", overwrite: true);
        }

        SqliteDatabase Open() => SqliteDatabase.Open(
            left, copy => Rehearsal.Start(copy, ServerTest.Content, ServerOptions.Embedded with { ServesOneDevice = true }), isInUse: true);
    }

    [Theory]
    [InlineData("bit", "Ada"), InlineData("emptied", "Ada"), InlineData("lost", "Ada"), InlineData("nothing", "Ada")]
    [InlineData("killed", "Eve"), InlineData("played by an older version", "Eve"), InlineData("copy", "Ada")]
    public void Only_a_damaged_or_missing_saved_game_is_restored_from_its_backup(string harm, string name)
    {
        string path = place.FilePath;
        string? secret = null;
        Use(OpenSaved(), "Ada");
        byte[] closed = File.ReadAllBytes(path);
        if (harm == "bit") closed[closed.AsSpan().IndexOf("Ada"u8)] ^= 1;
        if (harm is "bit" or "emptied") File.WriteAllBytes(path, harm == "bit" ? closed : []);
        if (harm == "lost") File.Delete(path);
        if (harm == "copy") File.WriteAllBytes(path + ".copy", closed);
        if (harm == "played by an older version")
        {
            byte[] copy = File.ReadAllBytes(path + ".copy");
            Use(SqliteDatabase.Open(path), "Eve");
            File.WriteAllBytes(path + ".copy", copy);
        }
        if (harm == "killed")
        {
            Use(OpenSaved(), "Eve", beforeItCloses: () => File.Copy(path + "-wal", path + "-left"));
            File.WriteAllBytes(path, closed);
            File.Move(path + "-left", path + "-wal");
        }

        using (var database = OpenSaved())
        {
            Assert.Equal(harm is "bit" or "emptied" or "lost", database.RestoredFrom != null);
            Assert.Equal(name, (string?)PlayerOn(database).Core["FirstName"]);
        }
        if (harm == "bit") Assert.Equal(closed, File.ReadAllBytes(path + ".damaged"));
        string[] kept = harm is "bit" or "emptied" ? ["", ".copy", ".damaged"] : ["", ".copy"];
        var files = Directory.GetFiles(Path.GetTempPath(), $"{Path.GetFileName(path)}*");
        Assert.Equal(kept, files.Select(file => file[path.Length..]).Order());

        SqliteDatabase OpenSaved()
        {
            var options = ServerOptions.Embedded with { ServesOneDevice = true };
            return SqliteDatabase.OpenSavedGame(path, copy => Rehearsal.Start(copy, ServerTest.Content, options), isInUse: secret != null);
        }

        Player PlayerOn(Database database) =>
            new(new EmbeddedTransport(new(database, ServerTest.Content, ServerOptions.Embedded), work => work()), secret);

        void Use(SqliteDatabase database, string firstName, Action? beforeItCloses = null)
        {
            using (database)
            {
                var player = PlayerOn(database);
                secret = player.Secret;
                player.Save("CoreData", new { FirstName = firstName });
                beforeItCloses?.Invoke();
            }
        }
    }

    [Fact]
    public void A_saved_game_from_a_newer_version_is_not_mistaken_for_a_damaged_one()
    {
        OpenGame().Dispose();
        byte[] copy = File.ReadAllBytes(place.FilePath + ".copy");
        using (var database = SqliteDatabase.Open(place.FilePath))
            database.InTransaction(sql => sql.Run("INSERT INTO migrations VALUES (999)"));
        File.WriteAllBytes(place.FilePath + ".copy", copy);
        Assert.Equal(DatabaseFault.Newer, Assert.Throws<DatabaseException>(OpenGame).Fault);
    }

    [Theory]
    [InlineData(false), InlineData(true)]
    public void The_error_names_both_files_when_a_saved_game_and_its_backup_are_damaged(bool wasMadeOfTheDamage)
    {
        OpenGame().Dispose();
        string path = place.FilePath, copy = path + ".copy";
        byte[] damaged = File.ReadAllBytes(path), logins = new byte[32];
        Array.Fill(damaged, (byte)0xAB, 100, 3996);
        File.WriteAllBytes(path, damaged);
        File.WriteAllBytes(copy, wasMadeOfTheDamage ? [.. damaged, .. logins, .. SHA256.HashData([.. damaged, .. logins])] : damaged);
        string message = Assert.Throws<DatabaseException>(OpenGame).Message;
        Assert.Contains($"{path} is damaged", message);
        Assert.Contains(copy, message);

        File.Delete(path);
        Assert.Contains(copy, Assert.Throws<DatabaseException>(OpenGame).Message);
        File.Delete(copy);
        OpenGame().Dispose();
    }

    /// <summary>On Windows, a virus scanner or a backup may lock a file for a while. Here, a folder blocks it.</summary>
    [Fact]
    public void A_saved_game_survives_while_its_backup_cannot_be_written_or_restored()
    {
        OpenGame().Dispose();
        string held = place.FilePath + ".new";
        Directory.CreateDirectory(held);
        OpenGame().Dispose();

        File.WriteAllBytes(place.FilePath, []);
        Assert.Equal(DatabaseFault.OutOfReach, Assert.Throws<DatabaseException>(OpenGame).Fault);
        Directory.Delete(held);
        using var game = OpenGame();
        Assert.NotNull(game.RestoredFrom);
    }

    [Fact]
    public void An_empty_database_file_counts_as_new_only_if_nothing_was_saved_before()
    {
        File.WriteAllBytes(place.FilePath, []);
        Assert.Contains("is damaged", Assert.Throws<DatabaseException>(() => SqliteDatabase.Open(place.FilePath, isInUse: true)).Message);
        Assert.Empty(File.ReadAllBytes(place.FilePath));
        SqliteDatabase.Open(place.FilePath).Dispose();
        SqliteDatabase.Open(place.FilePath, isInUse: true).Dispose();
    }

    [Fact]
    public void Only_the_owner_of_a_full_disk_is_told_and_saving_resumes_once_there_is_space()
    {
        List<string> faults = [];
        using var database = SqliteDatabase.Open(place.FilePath);
        var options = ServerOptions.Embedded with { ServesOneDevice = true, LogError = faults.Add };
        var server = new GameServer(database, ServerTest.Content, options);
        var player = new Player(new EmbeddedTransport(server, work => work()));
        LimitSize(1);
        var notes = Enumerable.Range(0, 9).ToDictionary(at => $"note {at}", _ => $"\"{new string('x', 9999)}\"");
        Assert.Equal(ApiErrorCode.StorageOutOfReach, Player.ErrorOf(player.Api.SetPlayerDataAsync(notes)));
        server.Options = options with { ServesOneDevice = false };
        Assert.Equal(ApiErrorCode.InternalServerError, Player.ErrorOf(player.Api.SetPlayerDataAsync(notes)));
        Assert.Equal(2, faults.Count);

        LimitSize(99_999);
        Assert.Null(Player.ErrorOf(player.Api.SetPlayerDataAsync(notes)));

        // Never below the current size.
        void LimitSize(int pages) => database.InTransaction(sql => sql.Number($"PRAGMA max_page_count = {pages}"));
    }
}
