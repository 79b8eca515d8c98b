using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using Backend.Client;
using Backend.Server;
using Backend.Transport;
using Larkspur.Localisation;
using Larkspur.Versioning;
using Veyra.CharacterCreator;

namespace Veyra.Server;

/// <summary>
/// The server that this run of the game uses. Unless the program chooses another after its start, it is an embedded one with an in-memory
/// database, so that tests and tools don't touch the player's data.
/// </summary>
public static class ServerConnection
{
    /// <summary>In the data folder.</summary>
    public const string DatabaseFile = "server.db";

    /// <summary>Cached, as it never changes: a test that restarts the game needn't read it again.</summary>
    static (string Folder, Lazy<ServerContent> Content)? read;

    /// <summary>The transport that was opened, and the one that calls go through: tests put a wrapper in between.</summary>
    static ITransport? opened, transport;

    /// <summary>Every API object is created from this. Calls go to whatever <see cref="Transport"/> is at the time.</summary>
    public static ApiSettings Settings { get; } = new(new CurrentTransport(), CurrentBundleVersion.Version);

    /// <summary>
    /// Identifies this device to the server, and logs the player in. With the same id everywhere, whoever hosts one server could play as
    /// its players on all others. So each address gets its own hash, which reveals nothing about the rest.
    /// </summary>
    public static string DeviceId => opened is HttpTransport { Address: var address }
        ? Convert.ToHexStringLower(HMACSHA256.HashData(key: Utf8(Device.Id), source: Utf8($"{address.IdnHost}:{address.Port}")))
        : Device.Id;

    /// <summary>Whether the server runs in this process, on the game's own clock.</summary>
    public static bool IsEmbedded => opened is not HttpTransport;

    public static ITransport Transport
    {
        get => transport ?? OpenInMemory();
        set => transport = value;
    }

    /// <summary>The embedded server, whose options and content may be changed between calls.</summary>
    public static GameServer Embedded => (opened ?? OpenInMemory()) is EmbeddedTransport embedded
        ? embedded.Server
        : throw new InvalidOperationException("The server is a hosted one.");

    /// <summary>If the player's progress was damaged, when the copy was made that replaced it.</summary>
    public static DateTime? RestoredFrom { get; private set; }

    /// <summary>Keeps the player's progress in the data folder.</summary>
    /// <exception cref="DatabaseException">The file is damaged and has no good copy, or is from a newer version.</exception>
    /// <exception cref="ContentException">The server can't read its content.</exception>
    public static void OpenOnDevice()
    {
        string path = Path.Combine(AppFolders.Data, DatabaseFile);
        SqliteDatabase game = null!;
        Embed((content, options) => game = SqliteDatabase.OpenSavedGame(
            path, copy => Rehearsal.Start(copy, content, options), isInUse: PlayerSessionService.HasPlayedHere));
        RestoredFrom = game.RestoredFrom;
        if (RestoredFrom is { } closed) EngineLog.Warning($"{path} was damaged. Its copy of {closed:s} has taken its place.");
    }

    /// <summary>Starts to read the embedded server's content on another thread. A fault is thrown when the server is opened.</summary>
    public static void ReadAhead()
    {
        var content = KeptContent();
        _ = Background.Run(() => content.Value);
    }

    /// <exception cref="ArgumentException">The address is invalid, or lacks https.</exception>
    public static void Connect(string address) => Use(new HttpTransport(address));

    /// <summary>For this run only, and only on the embedded server, where it makes everybody a developer.</summary>
    public static void AllowDebugTools() =>
        Embedded.Content = Embedded.Content.With(ServerContent.SettingsFile, settings => settings["debugToolsEnabled"] = true);

    /// <summary>Finishes pending calls first.</summary>
    [ProgramLoad]
    public static void Close()
    {
        (opened as IDisposable)?.Dispose();
        (opened, transport, RestoredFrom) = (null, null, null);
    }

    /// <summary>Rereads it from the program's own folder, even if the game's content comes from the web.</summary>
    internal static ServerContent ReadContent() => Read(ServerContent.Load);

    /// <summary>Queries the local content through the server's reader, which reads much of it only on demand.</summary>
    /// <exception cref="ContentException">The content has a fault.</exception>
    internal static T Read<T>(Func<string, T> ask)
    {
        try { return ask(ContentCatalogue.LocalFolder); }
        catch (ServerContentException fault) { throw AsContentFault(fault); }
    }

    internal static ContentException AsContentFault(ServerContentException fault) => new(fault.Fault, fault.File, fault.Line);

    static byte[] Utf8(string text) => Encoding.UTF8.GetBytes(text);

    static Lazy<ServerContent> KeptContent()
    {
        if (read?.Folder != ContentCatalogue.LocalFolder) read = (ContentCatalogue.LocalFolder, new(ReadContent));
        return read.Value.Content;
    }

    static ITransport OpenInMemory() => Embed((_, _) => SqliteDatabase.InMemory());

    static ITransport Embed(Func<ServerContent, ServerOptions, Database> open)
    {
        var content = KeptContent().Value;
        var options = ServerOptions.Embedded with
        {
            ServesOneDevice = true,
            Clock = () => Clock.UtcNow,
            EarliestTime = DateTime.Parse(CurrentBundleVersion.BuildDate, CultureInfo.InvariantCulture),
            LogError = text => EngineLog.Error(text),
            LogWarning = text => EngineLog.Warning(text),
        };
        return Use(new EmbeddedTransport(new(open(content, options), content, options), work => Background.Run(work).Forget()));
    }

    static ITransport Use(ITransport transport)
    {
        Close();
        return opened = ServerConnection.transport = transport;
    }

    sealed class CurrentTransport : ITransport
    {
        public Uri Address => Transport.Address;
        public HttpMessageHandler FileHandler => Transport.FileHandler;
        public Task<string> SendAsync(string operation, string? token, string body) => Transport.SendAsync(operation, token, body);
    }
}

/// <summary>Loads the server's part of the content through the server's own reader.</summary>
sealed class ServerContentCheck : IContentCheck
{
    public IEnumerable<ContentException> Check()
    {
        var texts = PeopleCheck.ReadTexts();
        return ServerConnection.Read(folder => ServerContent.Load(folder).FindFaults(id => texts.ContainsKey(LocID.HashOf(id))))
            .Select(ServerConnection.AsContentFault);
    }
}
