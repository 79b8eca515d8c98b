namespace Backend.Server;

/// <summary>How a server behaves. The defaults are those of a hosted one.</summary>
public sealed record ServerOptions
{
    /// <summary>For a server in the game's own process, with one player.</summary>
    public static ServerOptions Embedded { get; } = new()
    {
        Neighbours = true,
        PretendPurchases = true,
        DebugToolsMakeDevelopers = true,
        LimitsRates = false,
    };

    /// <summary>
    /// Whether the database is one device's saved game. The device then gets its player whatever id it logs in with: the file may have been
    /// copied without the id, or the id lost.
    /// </summary>
    public bool ServesOneDevice { get; init; }

    /// <summary>Whether characters from the story are everybody's friends and rivals.</summary>
    public bool Neighbours { get; init; }

    /// <summary>Whether to accept receipts for which nothing was charged. There are no others.</summary>
    public bool PretendPurchases { get; init; }

    /// <summary>The ids of players who may call debug functions, and whose games are trusted in everything.</summary>
    public IReadOnlyCollection<string> Developers { get; init; } = [];

    /// <summary>Whether everybody is a developer while the settings enable debug tools.</summary>
    public bool DebugToolsMakeDevelopers { get; init; }

    public bool EverybodyIsDeveloper { get; init; }

    /// <summary>Whether calls, new accounts and wrong codes are limited.</summary>
    public bool LimitsRates { get; init; } = true;

    /// <summary>UTC.</summary>
    public Func<DateTime> Clock { get; init; } = () => DateTime.UtcNow;

    /// <summary>If the clock shows an earlier time, it is wrong: a computer with an empty battery starts years in the past.</summary>
    public DateTime EarliestTime { get; init; }

    /// <summary>Receives the server's own errors, on any thread. Players aren't told any details.</summary>
    public Action<string> LogError { get; init; } = Console.Error.WriteLine;

    /// <summary>Receives what a game asked for and was refused.</summary>
    public Action<string> LogWarning { get; init; } = Console.Error.WriteLine;
}
