using Backend.Server;

namespace Hosting;

/// <summary>The command-line options.</summary>
public sealed record HostOptions(string Content, string Database, string Listen, ServerOptions Server)
{
    /// <summary>For https. The file may include the key.</summary>
    public string? Certificate { get; init; }

    /// <inheritdoc cref="Certificate"/>
    public string? Key { get; init; }

    /// <summary>The variable with the certificate's password.</summary>
    public const string PasswordVariable = "Kestrel__Certificates__Default__Password";

    const string ThisMachine = "http://localhost:5280";

    public const string Help = $"""
        Hosts the server for many players, who join with: Veyra --server ADDRESS

          --content FOLDER       the game's content; required
          --database PLACE       an SQLite file, or a PostgreSQL connection string such as "Host=db;Database=veyra;Username=veyra",
                                 which several servers may share; required. Put the password in the variable PGPASSWORD
          --listen ADDRESS       {ThisMachine} by default. Games on other machines need https: put a proxy in front, on
                                 this machine, or listen at https://*:5280 with a certificate
          --certificate FILE     PEM or PKCS 12. Put its password, if it has one, in the variable {PasswordVariable}
          --key FILE             the private key of a PEM certificate, if it isn't in the same file
          --neighbours           makes characters of the story friends and rivals of every player
          --pretend-purchases    lets players have what the store sells for money; nothing is ever charged
          --developers ID,ID     lets these players call debug functions, and believes whatever their games report
          --help                 shows this
        """;

    public const string CertificateHelp = $"""
        The certificate can't be used. It must be a PKCS 12 file, or a PEM file with its private key in the same file or in the one that
        --key names. If it has a password, put that in the variable {PasswordVariable}.
        """;

    /// <exception cref="OptionException">An option is unknown, or a required one is missing.</exception>
    public static HostOptions Read(string[] arguments)
    {
        var options = new HostOptions("", "", ThisMachine, new());
        for (int i = 0; i < arguments.Length; i++)
        {
            string option = arguments[i];
            string Value() => ++i < arguments.Length ? arguments[i] : throw new OptionException($"{option} needs a value.");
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
                // An unquoted connection string gets split up, and its parts may include a password.
                _ => throw new OptionException($"There is no option {option.Split('=')[0]}. Try --help."),
            };
        }
        if (options.Content == "" || options.Database == "")
            throw new OptionException("--content and --database are required. Try --help.");
        return Directory.Exists(options.Content) ? options : throw new OptionException($"There is no content folder {options.Content}.");
    }

    /// <exception cref="DatabaseException">The database is damaged, from a newer version, or can't be reached.</exception>
    public Database OpenDatabase() => Database.Contains('=') ? PostgresDatabase.Open(Database) : SqliteDatabase.Open(Database);

    static string[] Ids(string list) => list.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
}

public sealed class OptionException(string message, Exception? cause = null) : Exception(message, cause);
