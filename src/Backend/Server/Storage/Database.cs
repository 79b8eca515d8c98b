using System.Data.Common;
using Dapper;

namespace Backend.Server;

/// <summary>Stores everything that a server keeps. It is used from any thread, with one transaction per call.</summary>
public abstract class Database : IDisposable
{
    /// <summary>How long a transaction waits for its turn.</summary>
    protected static readonly TimeSpan Patience = TimeSpan.FromSeconds(5);

    /// <summary>Ends a SELECT that locks its rows; empty if a transaction has the whole database to itself.</summary>
    protected internal abstract string RowLock { get; }

    /// <summary>Declares an auto-incrementing primary key.</summary>
    protected internal abstract string CountingKey { get; }

    /// <summary>Runs work as one transaction: committed when it returns, rolled back if it throws.</summary>
    public abstract T InTransaction<T>(Func<Sql, T> work);

    /// <summary>Whether a transaction's failure is only temporary.</summary>
    public abstract bool IsBusy(Exception failure);

    /// <summary>Whether a failure means that the disk is full or can't be written to.</summary>
    public virtual bool IsDiskFault(Exception failure) => false;

    public abstract void Dispose();

    /// <summary>Runs work in an open transaction, and commits it.</summary>
    protected T Commit<T>(DbTransaction transaction, Func<Sql, T> work)
    {
        using (transaction)
        {
            var result = work(new Sql(this, transaction));
            transaction.Commit();
            return result;
        }
    }
}

/// <summary>A database couldn't be opened, and was left unchanged. The message is meant for users.</summary>
public sealed class DatabaseException(string message, Exception? cause = null) : Exception(message, cause)
{
    public DatabaseFault Fault { get; init; }
}

public enum DatabaseFault { OutOfReach, Unreadable, Newer }

/// <summary>Runs the statements of one transaction. Pass values as named parameters (@player), never in the text.</summary>
public sealed class Sql(Database database, DbTransaction transaction)
{
    readonly DbConnection connection = transaction.Connection!;

    internal Database Database => database;

    /// <returns>How many rows changed.</returns>
    public int Run(string statement, object? values = null) => connection.Execute(statement, values, transaction);

    public List<T> Rows<T>(string query, object? values = null) => connection.Query<T>(query, values, transaction).AsList();

    /// <summary>The first row as a number or a tuple, if there is one.</summary>
    public T? Row<T>(string query, object? values = null)
        where T : struct => Rows<T>(query, values) is [var first, ..] ? first : null;

    public string? Text(string query, object? values = null) => Rows<string?>(query, values).FirstOrDefault();

    public long Number(string query, object? values = null) => Row<long>(query, values) ?? 0;
}

/// <summary>Tables hold times as milliseconds since 1970, UTC.</summary>
static class StoredTime
{
    public static long Stored(this DateTime time) => (time - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerMillisecond;

    public static DateTime AsTime(this long stored) => DateTime.UnixEpoch.AddTicks(stored * TimeSpan.TicksPerMillisecond);

    /// <summary>Whole seconds, as in the game's records.</summary>
    public static long UnixSeconds(this DateTime time) => time.Stored() / 1000;
}
