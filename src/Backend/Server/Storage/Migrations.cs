namespace Backend.Server;

/// <summary>The tables, as a series of steps. Never change a step that has shipped: add another.</summary>
public static class Migrations
{
    internal const string Table = "migrations", VersionQuery = $"SELECT COALESCE(MAX(number), 0) FROM {Table}";

    const string OfPlayer = "player TEXT NOT NULL REFERENCES players ON DELETE CASCADE";

    static readonly Func<Database, string>[] steps = [FirstTables, FormerlyFreeFurniture];

    /// <summary>Runs the steps that a database lacks.</summary>
    /// <param name="name">The database's name in messages.</param>
    /// <returns>How many steps were missing.</returns>
    /// <exception cref="DatabaseException">The database was written by a newer version.</exception>
    public static int Run(Sql sql, string name)
    {
        sql.Run($"CREATE TABLE IF NOT EXISTS {Table} (number BIGINT PRIMARY KEY)");
        int done = (int)sql.Number(VersionQuery);
        RefuseNewer(done, name);
        for (int number = done + 1; number <= steps.Length; number++)
        {
            sql.Run(steps[number - 1](sql.Database));
            sql.Run($"INSERT INTO {Table} VALUES (@number)", new { number });
        }
        return steps.Length - done;
    }

    internal static void RefuseNewer(long version, string name)
    {
        if (version <= steps.Length) return;
        string message = $"The database {name} was written by a newer version, and was left as it is. Update the program.";
        throw new DatabaseException(message) { Fault = DatabaseFault.Newer };
    }

    // A sender or friend may be a neighbour from the story, who isn't a player, so those columns have no foreign key.
    static string FirstTables(Database database) => $"""
        CREATE TABLE players (
            id TEXT PRIMARY KEY, created BIGINT NOT NULL, display_name TEXT, friend_code TEXT NOT NULL UNIQUE,
            app_version TEXT NOT NULL, is_dev BIGINT NOT NULL DEFAULT 0, last_streak BIGINT NOT NULL DEFAULT 0);
        CREATE TABLE logins (hash TEXT PRIMARY KEY, {OfPlayer}, kind TEXT NOT NULL, subject TEXT, UNIQUE (player, kind));
        CREATE TABLE tokens (hash TEXT PRIMARY KEY, {OfPlayer}, expires BIGINT NOT NULL);
        CREATE INDEX tokens_by_player ON tokens (player);

        CREATE TABLE objects (
            {OfPlayer}, store TEXT NOT NULL, name TEXT NOT NULL, json TEXT NOT NULL,
            saved_version BIGINT NOT NULL, answered_version BIGINT NOT NULL, PRIMARY KEY (player, store, name));
        CREATE TABLE tickets (
            hash TEXT PRIMARY KEY, {OfPlayer}, purpose TEXT NOT NULL, name TEXT NOT NULL, expires BIGINT NOT NULL, body TEXT);
        CREATE INDEX tickets_by_player ON tickets (player);

        CREATE TABLE balances ({OfPlayer}, code TEXT NOT NULL, amount BIGINT NOT NULL CHECK (amount >= 0), PRIMARY KEY (player, code));
        CREATE TABLE items (
            instance TEXT PRIMARY KEY, {OfPlayer}, item TEXT NOT NULL, uses BIGINT CHECK (uses > 0),
            bought BIGINT NOT NULL, expires BIGINT, UNIQUE (player, item));
        CREATE TABLE claims ({OfPlayer}, name TEXT NOT NULL, amount BIGINT NOT NULL, made BIGINT NOT NULL, PRIMARY KEY (player, name));
        CREATE TABLE receipts (
            receipt TEXT PRIMARY KEY, player TEXT REFERENCES players ON DELETE SET NULL, product TEXT NOT NULL, made BIGINT NOT NULL);
        CREATE INDEX receipts_by_player ON receipts (player);

        CREATE TABLE mail (
            id TEXT PRIMARY KEY, {OfPlayer}, type BIGINT NOT NULL, sender TEXT, data TEXT NOT NULL,
            arrives BIGINT NOT NULL, expires BIGINT NOT NULL);
        CREATE INDEX mail_by_player ON mail (player);
        CREATE INDEX mail_by_sender ON mail (sender);
        CREATE TABLE friends ({OfPlayer}, friend TEXT NOT NULL, last_gift BIGINT, last_request BIGINT, PRIMARY KEY (player, friend));
        CREATE INDEX friends_by_friend ON friends (friend);

        CREATE TABLE competitions (
            id TEXT PRIMARY KEY, window_end BIGINT NOT NULL, number BIGINT NOT NULL, ends BIGINT NOT NULL, UNIQUE (window_end, number));
        CREATE TABLE entrants (
            competition TEXT NOT NULL REFERENCES competitions, entrant TEXT NOT NULL, score BIGINT NOT NULL,
            joined BIGINT NOT NULL, since BIGINT NOT NULL, claimed BIGINT NOT NULL DEFAULT 0, PRIMARY KEY (competition, entrant));
        CREATE INDEX entrants_by_entrant ON entrants (entrant);

        CREATE TABLE requests (
            {OfPlayer}, id TEXT NOT NULL, name TEXT NOT NULL, parts BIGINT NOT NULL, return_data TEXT, made BIGINT NOT NULL,
            PRIMARY KEY (player, id));
        CREATE TABLE limits (name TEXT PRIMARY KEY, began BIGINT NOT NULL, amount BIGINT NOT NULL);
        CREATE TABLE events (id {database.CountingKey}, {OfPlayer}, made BIGINT NOT NULL, name TEXT NOT NULL, payload TEXT NOT NULL);
        CREATE INDEX events_by_player ON events (player);
        """;

    // In these rooms, the first style of a place used to be free for players who had begun its task. Now it has a price.
    static string FormerlyFreeFurniture(Database database) => """
        WITH rooms (task, style) AS (
            VALUES ('task:Task_Home2_', 'ENV_APT02_V01_'), ('task:Task_Office2_', 'ENV_OFF02_V01_'), ('task:Task_Home3_', 'ENV_APT03_V01_')),
        pieces (player, item, bought) AS (
            SELECT player, style || SUBSTR(name, LENGTH(task) + 1), made FROM claims JOIN rooms ON SUBSTR(name, 1, LENGTH(task)) = task)
        INSERT INTO items (instance, player, item, bought)
            SELECT player || '-' || item, player, item, bought FROM pieces WHERE TRUE ON CONFLICT (player, item) DO NOTHING;
        """;
}
