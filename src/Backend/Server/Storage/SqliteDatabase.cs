using Dapper;
using Microsoft.Data.Sqlite;

namespace Backend.Server;

/// <summary>A database in one file, or in memory. Transactions take turns, also with other processes on the same file.</summary>
public sealed class SqliteDatabase : Database
{
    const int Busy = 5, Locked = 6, Corrupt = 11, NotADatabase = 26;

    readonly Lock turn = new();
    readonly SqliteConnection connection;

    SqliteDatabase(string path)
    {
        var settings = new SqliteConnectionStringBuilder
        {
            DataSource = path,
            ForeignKeys = true,
            Pooling = false,
            DefaultTimeout = (int)Patience.TotalSeconds,
        };
        connection = new SqliteConnection(settings.ToString());
    }

    protected internal override string RowLock => "";
    protected internal override string CountingKey => "INTEGER PRIMARY KEY";

    /// <summary>Lasts until it is disposed of.</summary>
    public static SqliteDatabase InMemory() => Open(":memory:");

    /// <summary>Makes the file if there is none, and brings its tables up to date.</summary>
    /// <exception cref="DatabaseException">It is damaged, of a newer version, or out of reach.</exception>
    public static SqliteDatabase Open(string path)
    {
        var database = new SqliteDatabase(path);
        try
        {
            database.Prepare(path);
            return database;
        }
        catch (Exception failure)
        {
            database.Dispose();
            if (failure is not SqliteException { SqliteErrorCode: var code }) throw;
            if (code is Corrupt or NotADatabase) throw Damaged(path, failure);
            throw new DatabaseException($"The database {path} can't be opened. {failure.Message}", failure);
        }
    }

    public override T InTransaction<T>(Func<Sql, T> work)
    {
        if (!turn.TryEnter(Patience)) throw new TimeoutException("The database is busy.");
        try { return Commit(connection.BeginTransaction(deferred: false), work); }
        finally { turn.Exit(); }
    }

    public override bool IsBusy(Exception failure) => failure is TimeoutException or SqliteException { SqliteErrorCode: Busy or Locked };

    public override void Dispose()
    {
        lock (turn) connection.Dispose();
    }

    /// <summary>Looks before it writes: even choosing the write-ahead log changes the file.</summary>
    void Prepare(string path)
    {
        connection.Open();
        if (connection.ExecuteScalar<string>("PRAGMA quick_check(1)") != "ok") throw Damaged(path);
        var tables = connection.Query<string>("SELECT name FROM sqlite_master WHERE type = 'table'").AsList();
        if (tables.Contains(Migrations.Table)) Migrations.RefuseNewer(connection.ExecuteScalar<long>(Migrations.VersionQuery), path);
        else if (tables.Count > 0) throw Foreign(path);

        connection.Execute("PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL");
        InTransaction(sql => Migrations.Run(sql, path));
    }

    static DatabaseException Damaged(string path, Exception? cause = null) =>
        new($"The database {path} is damaged, and was left as it is. Put a copy of it back, or move it away to begin anew.", cause)
        {
            Fault = DatabaseFault.Unreadable,
        };

    static DatabaseException Foreign(string path) =>
        new($"The database {path} belongs to another program. It was left as it is.") { Fault = DatabaseFault.Unreadable };
}
