using System.Security.Cryptography;
using System.Text;
using Dapper;
using Microsoft.Data.Sqlite;

namespace Backend.Server;

/// <summary>A database in one file, or in memory. Transactions take turns, even across processes that share the file.</summary>
public sealed class SqliteDatabase : Database
{
    const int Busy = 5, Locked = 6, DiskError = 10, Corrupt = 11, DiskFull = 13, NotADatabase = 26;

    readonly Lock turn = new();
    readonly SqliteConnection connection;
    SafetyCopy? copy;

    SqliteDatabase(string path, SqliteOpenMode mode = SqliteOpenMode.ReadWriteCreate)
    {
        var settings = new SqliteConnectionStringBuilder
        {
            DataSource = path,
            Mode = mode,
            ForeignKeys = true,
            Pooling = false,
            DefaultTimeout = (int)Patience.TotalSeconds,
        };
        connection = new SqliteConnection(settings.ToString());
    }

    protected internal override string RowLock => "";
    protected internal override string CountingKey => "INTEGER PRIMARY KEY";

    /// <summary>If a copy replaced a damaged file, when that copy was made.</summary>
    public DateTime? RestoredFrom { get; private set; }

    /// <summary>Lasts until it is disposed of.</summary>
    public static SqliteDatabase InMemory() => Open(":memory:");

    /// <summary>Creates the file if there is none, and brings its tables up to date.</summary>
    /// <param name="rehearse">Receives a copy of a small database, to find damage that shows only in use.</param>
    /// <param name="isInUse">Whether something was stored there before: an empty file is then damaged.</param>
    /// <exception cref="DatabaseException">The database is damaged, from a newer version, or can't be reached.</exception>
    public static SqliteDatabase Open(string path, Action<Database>? rehearse = null, bool isInUse = false) =>
        Open(path, rehearse, isInUse, null);

    static SqliteDatabase Open(string path, Action<Database>? rehearse, bool isInUse, SafetyCopy? known)
    {
        SqliteDatabase? database = null;
        try
        {
            if (File.Exists(path)) Inspect(path, rehearse, isInUse, known);
            database = new(path);
            database.connection.Open();
            database.connection.Execute("PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL");
            database.InTransaction(sql => Migrations.Run(sql, path));
            if (new SafetyCopy(path) is { IsMade: true } copy) database.copy = copy;
            return database;
        }
        catch (Exception failure)
        {
            database?.Dispose();
            if (failure is not SqliteException { SqliteErrorCode: var code }) throw;
            if (code is Corrupt or NotADatabase) throw Damaged(path, failure);
            throw new DatabaseException($"The database {path} can't be opened. {failure.Message}", failure);
        }
    }

    /// <summary>Opens one device's saved game, and copies it when it is closed. If the file is damaged, the copy replaces it.</summary>
    /// <inheritdoc cref="Open"/>
    public static SqliteDatabase OpenSavedGame(string path, Action<Database> rehearse, bool isInUse)
    {
        SqliteDatabase game;
        var copy = new SafetyCopy(path);
        try
        {
            if (copy.IsMade && !File.Exists(path)) throw Damaged(path);
            game = Open(path, rehearse, isInUse, copy);
        }
        catch (DatabaseException failure) when (failure.Fault == DatabaseFault.Unreadable && copy.IsMade)
        {
            string message = $"{failure.Message} Move {path}.copy away too: it is no better.";
            if (!copy.TryPutBack(file => Inspect(file, rehearse, isInUse: true)))
                throw new DatabaseException(message, failure) { Fault = failure.Fault };
            game = Open(path, rehearse, isInUse);
            game.RestoredFrom = copy.MadeAt;
        }
        game.copy ??= copy;
        return game;
    }

    public override T InTransaction<T>(Func<Sql, T> work)
    {
        if (!turn.TryEnter(Patience)) throw new TimeoutException("The database is busy.");
        try { return Commit(connection.BeginTransaction(deferred: false), work); }
        finally { turn.Exit(); }
    }

    public override bool IsBusy(Exception failure) => failure is TimeoutException or SqliteException { SqliteErrorCode: Busy or Locked };

    public override bool IsDiskFault(Exception failure) => failure is SqliteException { SqliteErrorCode: DiskFull or DiskError };

    public override void Dispose()
    {
        lock (turn)
        {
            byte[] logins = copy == null ? [] : ReadLogins(connection);
            connection.Dispose();
            copy?.Keep(logins);
            copy = null;
        }
    }

    /// <summary>Empty, unlike any hash, if they can't be read.</summary>
    static byte[] ReadLogins(SqliteConnection connection)
    {
        try
        {
            var tokens = connection.Query<string>("SELECT hash FROM tokens ORDER BY hash");
            return SHA256.HashData(Encoding.UTF8.GetBytes(string.Concat(tokens)));
        }
        catch (SqliteException) { return []; }
    }

    /// <summary>
    /// Checks the file before anything is written: switching to the write-ahead log changes the file, and a writable connection empties
    /// that log when it closes.
    /// </summary>
    static void Inspect(string path, Action<Database>? rehearse, bool isInUse, SafetyCopy? known = null)
    {
        if (new FileInfo(path).Length == 0)
        {
            // A program that was killed while creating the file leaves it empty, and nothing else.
            if (isInUse || new FileInfo(path + "-wal") is { Exists: true, Length: > 0 }) throw Damaged(path);
            return;
        }
        bool mustRollBack = File.Exists(path + "-journal"), hasChanged = known?.Differs == true;
        using var file = new SqliteDatabase(path, mustRollBack ? SqliteOpenMode.ReadWrite : SqliteOpenMode.ReadOnly);
        file.connection.Open();
        file.CheckTables(path, "quick_check", isInUse);
        if (hasChanged && known!.Knew(ReadLogins(file.connection))) throw Damaged(path);
        if (rehearse == null) return;

        using var copy = new SqliteDatabase(":memory:");
        copy.connection.Open();
        file.connection.BackupDatabase(copy.connection);
        try
        {
            copy.CheckTables(path, "integrity_check", isInUse);
            if (copy.connection.Query("PRAGMA foreign_key_check").Any()) throw Damaged(path);
            copy.InTransaction(sql => Migrations.Run(sql, path));
            using (var fresh = InMemory())
                if (fresh.ReadTables().Except(copy.ReadTables()).Any()) throw Damaged(path);
            rehearse(copy);
        }
        catch (Exception failure) when (failure is not DatabaseException) { throw Damaged(path, failure); }
    }

    /// <summary>The tables' declarations. A wrong letter in a column's name shows only when that column is queried.</summary>
    IEnumerable<string> ReadTables() =>
        connection.Query<string>("SELECT REPLACE(sql, CHAR(13), '') FROM sqlite_master WHERE sql IS NOT NULL");

    void CheckTables(string path, string check, bool isInUse)
    {
        if (connection.ExecuteScalar<string>($"PRAGMA {check}(1)") != "ok") throw Damaged(path);
        var tables = connection.Query<string>("SELECT name FROM sqlite_master WHERE type = 'table'").AsList();
        if (tables.Contains(Migrations.Table)) Migrations.RefuseNewer(connection.ExecuteScalar<long>(Migrations.VersionQuery), path);
        else if (tables.Count > 0) throw Foreign(path);
        else if (isInUse) throw Damaged(path);
    }

    static DatabaseException Damaged(string path, Exception? cause = null)
    {
        string message = $"The database {path} is damaged, and was left as it is. Restore a backup, or move the file away to start afresh.";
        return new(cause == null ? message : $"{message} ({cause.Message})", cause) { Fault = DatabaseFault.Unreadable };
    }

    static DatabaseException Foreign(string path) =>
        new($"The database {path} belongs to another program. It was left as it is.") { Fault = DatabaseFault.Unreadable };
}
