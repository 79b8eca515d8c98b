using Hosting;
using Npgsql;

namespace Backend.Tests;

/// <summary>
/// An empty database for one test: SQLite or, where the variable VEYRA_TEST_POSTGRES holds a connection string, a schema of its own
/// in that PostgreSQL database.
/// </summary>
sealed class TestDatabase : IDisposable
{
    static readonly string? postgres = Environment.GetEnvironmentVariable("VEYRA_TEST_POSTGRES");

    readonly string name = $"test_{Guid.NewGuid():N}";

    public TestDatabase() => InPostgres($"CREATE SCHEMA {name}");

    /// <summary>The value for the option --database.</summary>
    public string Place => postgres is null ? FilePath : $"{postgres};Search Path={name}";

    public string FilePath => Path.Combine(Path.GetTempPath(), $"{name}.db");

    /// <summary>In memory if possible, as nothing else can open it then.</summary>
    public Database OpenAlone() => postgres is null ? SqliteDatabase.InMemory() : Open();

    public Database Open() => postgres is null ? SqliteDatabase.Open(Place) : PostgresDatabase.Open(Place);

    public void Dispose()
    {
        InPostgres($"DROP SCHEMA {name} CASCADE");
        foreach (string file in Directory.GetFiles(Path.GetTempPath(), $"{name}.db*")) File.Delete(file);
    }

    static void InPostgres(string statement)
    {
        if (postgres is null) return;
        using var source = NpgsqlDataSource.Create(postgres);
        source.CreateCommand(statement).ExecuteNonQuery();
    }
}
