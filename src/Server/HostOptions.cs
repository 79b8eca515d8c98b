using Backend.Server;

namespace Hosting;

/// <summary>What the command line asks for.</summary>
public sealed record HostOptions(string Content, string Database, string Listen, ServerOptions Server)
{
    /// <summary>For https. The key may stand in the same file.</summary>
    public string? Certificate { get; init; }

    /// <inheritdoc cref="Certificate"/>
    public string? Key { get; init; }

    /// <summary>Of the certificate.</summary>
    public const string PasswordVariable = "Kestrel__Certificates__Default__Password";

    const string ThisMachine = "http://localhost:5280";

    public const string Help = $"""
        Hosts the server for many players, who join with: Veyra --server ADDRESS

          --content FOLDER       the game's content; needed
          --database PLACE       an SQLite file, or a PostgreSQL connection string such as "Host=db;Database=veyra;Username=veyra",
                                 which several servers may share; needed. The password goes into the variable PGPASSWORD
          --listen ADDRESS       {ThisMachine} if left out. Games on other machines need https: put a proxy in front, on
                                 this machine, or listen at https://*:5280 with a certificate
          --certificate FILE     its file, PEM or PKCS 12. A password goes into the variable {PasswordVariable}
          --key FILE             the key of a PEM certificate, if it isn't in the same file
          --neighbours           makes people from the story everybody's friends and rivals
          --pretend-purchases    lets the store hand out what has a price in money; nothing is ever charged
          --developers ID,ID     these players may call debug functions, and are believed in everything
          --help                 shows this
        """;

    public const string CertificateHelp = $"""
        The certificate can't be used. It must be a PEM file, with its private key in the same file or in the one that --key names,
        or a PKCS 12 file; and if it has a password, that must be in the variable {PasswordVariable}.
        """;

    /// <exception cref="OptionException">An option is unknown, or one that is needed is missing.</exception>
    public static HostOptions Read(string[] arguments)
    {
        var options = new HostOptions("", "", ThisMachine, new());
        for (int i = 0; i < arguments.Length; i++)
        {
            string option = arguments[i];
            string Value() => ++i < arguments.Length ? arguments[i] : throw new OptionException($"{option} needs a value after it.");
            options = option switch
            {
                "--content" => options with { Content = Value() },
                "--database" => options with { Database = Value() },
                "--listen" => options with { Listen = Value() },
                "--certificate" => options with { Certificate = Value() },
                "--key" => options with { Key = Value() },
                "--neighbours" => options with { Server = options.Server with { Neighbours = true } },
                "--pretend-purchases" => options with { Server = options.Server with { PretendPurchases = true } },
                "--developers" => options with { Server = options.Server with { Developers = Ids(Value()) } },
                // A connection string without quotes falls apart here, and may hold a password.
                _ => throw new OptionException($"There is no option {option.Split('=')[0]}. Try --help."),
            };
        }
        if (options.Content == "" || options.Database == "") throw new OptionException("--content and --database are needed. Try --help.");
        return Directory.Exists(options.Content) ? options : throw new OptionException($"There is no content folder {options.Content}.");
    }

    /// <exception cref="DatabaseException">It is damaged, of a newer version, or out of reach.</exception>
    public Database OpenDatabase() => Database.Contains('=') ? PostgresDatabase.Open(Database) : SqliteDatabase.Open(Database);

    static string[] Ids(string list) => list.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
}

public sealed class OptionException(string message, Exception? cause = null) : Exception(message, cause);
