using Backend.Server;
using Npgsql;

namespace Hosting;

/// <summary>A database that several processes share. A call locks its player's row first, then a competition's.</summary>
public sealed class PostgresDatabase : Database
{
    /// <summary>An arbitrary number. Processes that start together wait for this lock, so that only one creates the tables.</summary>
    const long MigrationLock = 20240101;

    readonly NpgsqlDataSource source;

    PostgresDatabase(NpgsqlDataSource source) => this.source = source;

    /// <summary>Weaker than FOR UPDATE, which would hold up everybody who writes a letter to the player.</summary>
    protected override string RowLock => " FOR NO KEY UPDATE";

    protected override string CountingKey => "BIGINT GENERATED ALWAYS AS IDENTITY PRIMARY KEY";

    /// <summary>Brings the tables up to date.</summary>
    /// <exception cref="DatabaseException">It is from a newer version, or can't be reached. No message includes the password.</exception>
    public static PostgresDatabase Open(string connectionString)
    {
        var settings = Read(connectionString);
        string name = $"{settings.Database} at {settings.Host}";
        var database = new PostgresDatabase(NpgsqlDataSource.Create(settings));
        try
        {
            database.InTransaction(sql =>
            {
                sql.Run($"SELECT pg_advisory_xact_lock({MigrationLock})");
                return Migrations.Run(sql, name);
            });
            return database;
        }
        catch (Exception failure)
        {
            database.Dispose();
            if (failure is DatabaseException) throw;
            throw new DatabaseException($"The database {name} can't be opened. {failure.Message}", failure);
        }
    }

    public override T InTransaction<T>(Func<Sql, T> work)
    {
        using var connection = source.OpenConnection();
        return Commit(connection.BeginTransaction(), work);
    }

    /// <summary>A deadlock, a lock timeout or no connection. A full disk is an error, and is logged.</summary>
    public override bool IsBusy(Exception failure) =>
        failure is NpgsqlException { IsTransient: true } and not PostgresException { SqlState: PostgresErrorCodes.DiskFull };

    public override void Dispose() => source.Dispose();

    static NpgsqlConnectionStringBuilder Read(string connectionString)
    {
        try
        {
            var settings = new NpgsqlConnectionStringBuilder(connectionString);
            (settings.MaxAutoPrepare, settings.Timeout) = (128, (int)Patience.TotalSeconds);
            settings.Options = $"{settings.Options} -c lock_timeout={Patience.TotalMilliseconds}";
            return settings.Host != null ? settings : throw new ArgumentException("No host is named.");
        }
        catch (Exception unfit) when (unfit is ArgumentException or FormatException)
        {
            throw new DatabaseException("The connection string can't be read. Write it like \"Host=db;Database=veyra;Username=veyra\".");
        }
    }
}
