using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;
using Backend.Transport;
using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <summary>Everything that a server reads from the content, once, at its start. Immutable, so several servers can share it.</summary>
public sealed class ServerContent
{
    public const string SettingsFile = "settings/server-settings.json", RemoteConfigFile = "server/remote-config.json";
    public const string StoryFile = "server/story.json", RulesFile = "server/rules.json", GlobalMailFile = "server/global-mail.json";
    public const string PromoCodesFile = "server/promo-codes.json", NeighboursFile = "server/neighbours.json";
    public const string VersionsFile = "server/versions.json";

    const string DownloadsFolder = "server/downloads";

    readonly ContentFiles files;

    ServerContent(ContentFiles files)
    {
        this.files = files;
        Settings = files.Read(SettingsFile).As<ServerSettings>(isOwnFormat: false);
        Rules = files.Read(RulesFile).As<ServerRules>();
        Story = files.Read(StoryFile).As<StoryFacts>();
        PromoCodes = files.Read(PromoCodesFile).As<List<PromoCode>>();
        GlobalMail = files.Read(GlobalMailFile).As<List<GlobalLetter>>(isOwnFormat: false);
        Neighbours = files.Read(NeighboursFile).As<List<Neighbour>>();
        RemoteConfig = new(files.Read(RemoteConfigFile));
        Catalogue = new(files);
        Looks = PeopleFiles.ReadLooks(files, Neighbours.Select(neighbour => neighbour.Id));
        TitleData = ReadTitleData();
        Downloads = files.List(DownloadsFolder, "*", SearchOption.AllDirectories)
            .ToDictionary(path => path[(DownloadsFolder.Length + 1)..], files.ReadBytes);
    }

    internal ServerSettings Settings { get; }
    internal ServerRules Rules { get; }
    internal StoryFacts Story { get; }
    internal RemoteConfig RemoteConfig { get; }
    internal Catalogue Catalogue { get; }
    internal IReadOnlyList<PromoCode> PromoCodes { get; }
    internal IReadOnlyList<GlobalLetter> GlobalMail { get; }
    internal IReadOnlyList<Neighbour> Neighbours { get; }

    /// <summary>What each neighbour wears, as JSON in the format that the game saves for a player.</summary>
    internal IReadOnlyDictionary<string, string> Looks { get; }
    internal IReadOnlyDictionary<string, ServedJson> TitleData { get; }
    internal IReadOnlyDictionary<string, byte[]> Downloads { get; }

    /// <exception cref="ServerContentException">A file is missing or can't be read. See also <see cref="FindFaults"/>.</exception>
    public static ServerContent Load(string folder) => new(new ContentFiles(folder));

    /// <summary>The ids of all items of the catalogue, read without the rest of the content.</summary>
    public static HashSet<string> ListItemIds(string folder) =>
        [.. new Catalogue(new ContentFiles(folder)).Items.Select(item => item.ItemId)];

    /// <summary>The same content with one file changed, in memory only.</summary>
    public ServerContent With(string file, Action<JToken> edit) => new(files.With(file, edit));

    /// <summary>Finds contradictions between the files, and references to things that don't exist.</summary>
    /// <param name="hasText">Whether the game's tables have a text. If omitted, texts aren't checked.</param>
    public IReadOnlyList<ServerContentException> FindFaults(Func<string, bool>? hasText = null) =>
        new ServerContentCheck(this, files, hasText ?? (_ => true)).Run();

    /// <summary>The game's own files name a subclass in "class", but title data must name it in "ClassName".</summary>
    static JObject ForTitleData(JToken settings)
    {
        var copy = (JObject)settings.DeepClone();
        copy.Remove("class");
        foreach (var name in copy.Descendants().OfType<JProperty>().Where(member => member.Name == "class").ToList())
            name.Replace(new JProperty("ClassName", name.Value));
        return copy;
    }

    Dictionary<string, ServedJson> ReadTitleData()
    {
        var versions = files.Read(VersionsFile);
        var data = new Dictionary<string, ServedJson> { ["Versions"] = new(versions.Value) };
        foreach (string key in versions.Items.Select(entry => entry["TitleDataVersionKey"].As<string>()))
        {
            data[$"{key}_ServerSettings"] = new(ForTitleData(files.Read(SettingsFile).Value));
            data[$"{key}_GlobalNotifications"] = new(files.Read(GlobalMailFile).Value);
        }
        foreach (string path in files.List("server/title-data")) data[Path.GetFileNameWithoutExtension(path)] = new(files.Read(path).Value);
        return data;
    }
}

/// <summary>A value that the game caches, and that is sent again only when its hash has changed.</summary>
sealed class ServedJson(JToken value)
{
    public string Json { get; } = value.ToText();

    /// <summary>Never 0, which means that the game has no copy.</summary>
    public int Hash => field != 0 ? field : field = HashOf(Json);

    static int HashOf(string json) =>
        BinaryPrimitives.ReadInt32LittleEndian(SHA256.HashData(Encoding.UTF8.GetBytes(json))) is not 0 and var hash ? hash : 1;
}

/// <summary>Switches and numbers, the same for everybody. Both the game and the server's rules read them.</summary>
sealed class RemoteConfig(ContentJson file)
{
    public Dictionary<string, string> Texts { get; } = file.Members.ToDictionary(
        member => member.Name,
        member => member.Json.Value is JValue { Value: string text } ? text : member.Json.Value.ToText());

    public bool IsOn(string key, bool whenAbsent = false) =>
        Texts.TryGetValue(key, out string? text) ? bool.TryParse(text, out bool isOn) && isOn : whenAbsent;

    public int? Number(string key) => int.TryParse(Texts.GetValueOrDefault(key), out int number) ? number : null;
}

/// <param name="MaxLevelCoins">The most coins accepted for one win; likewise <paramref name="MaxLevelGemPoints"/>.</param>
/// <param name="StandingGoalsPerDay">How many times a day each generator of standing goals pays.</param>
/// <param name="TutorialItems">What a lesson may give away.</param>
/// <param name="MigrationGift">The bundle for a save from before version 3.</param>
sealed record ServerRules(
    Dictionary<string, int> StartingBalances, int MaxLevelCoins, int MaxLevelGemPoints, int StandingGoalsPerDay,
    List<string> TutorialItems, string MigrationGift);

sealed record PromoCode(string Code, string ItemId, DateTime? Expires = null);

/// <summary>A letter to everybody, with only what the server reads.</summary>
/// <param name="Data">For a letter of the type Reward, the reward.</param>
/// <param name="LocId">The text id of the title; <paramref name="Message"/> is that of the body.</param>
sealed record GlobalLetter(string Guid, MailType Type, DateTime Expires, JObject? Data = null, string? LocId = null, string? Message = null)
{
    public Reward? Reward => Type == MailType.Reward ? Reward.Read(Data) : null;
}

/// <summary>A character from the story who is a lone player's friend and rival.</summary>
/// <param name="Id">The actor, whose portrait and looks are shown.</param>
/// <param name="Furniture">The prefix of the ids of the furniture in the neighbour's room.</param>
/// <param name="LevelsAhead">How many levels the neighbour is ahead of the visiting player.</param>
/// <param name="AnswersAfterMinutes">How long a requested life takes to arrive.</param>
sealed record Neighbour(string Id, string Name, int RoomID, string Furniture, int LevelsAhead, int AnswersAfterMinutes, int MedalsPerDay)
{
    /// <summary>Shows that this isn't a real player.</summary>
    public string PublicName => $"{Name} (story)";
}
