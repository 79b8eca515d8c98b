namespace Backend.Server;

/// <summary>How a server behaves. As they come, the values are those of a hosted one.</summary>
public sealed record ServerOptions
{
    /// <summary>Those of a server in the game's own process, with one player.</summary>
    public static ServerOptions Embedded { get; } = new()
    {
        Neighbours = true,
        PretendPurchases = true,
        DebugToolsMakeDevelopers = true,
        LimitsRates = false,
    };

    /// <summary>
    /// Whether the database is one device's saved game. That device then finds its player by whatever id it comes: the file may have
    /// been copied without the id, or the id lost.
    /// </summary>
    public bool ServesOneDevice { get; init; }

    /// <summary>Whether people from the story are everybody's friends and rivals.</summary>
    public bool Neighbours { get; init; }

    /// <summary>Whether receipts count for which nothing was charged. There is no other kind.</summary>
    public bool PretendPurchases { get; init; }

    /// <summary>The ids of players who may call debug functions, and whose word counts for everything.</summary>
    public IReadOnlyCollection<string> Developers { get; init; } = [];

    /// <summary>Whether everybody is a developer while the settings enable debug tools.</summary>
    public bool DebugToolsMakeDevelopers { get; init; }

    public bool EverybodyIsDeveloper { get; init; }

    /// <summary>Whether calls, new accounts and wrong codes are limited.</summary>
    public bool LimitsRates { get; init; } = true;

    /// <summary>UTC.</summary>
    public Func<DateTime> Clock { get; init; } = () => DateTime.UtcNow;

    /// <summary>A clock that shows less is wrong: a computer whose battery is empty begins years ago.</summary>
    public DateTime EarliestTime { get; init; }

    /// <summary>Hears of faults of the server, on any thread. Players are told no details.</summary>
    public Action<string> LogError { get; init; } = Console.Error.WriteLine;

    /// <summary>Hears of what a game asked for and wasn't given.</summary>
    public Action<string> LogWarning { get; init; } = Console.Error.WriteLine;
}
