using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;
using Backend.Transport;
using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <summary>All that a server reads of the content, once, at its start. It never changes, and may serve several servers.</summary>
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

    /// <summary>What each neighbour wears, as the JSON text in which the game saves it of a player.</summary>
    internal IReadOnlyDictionary<string, string> Looks { get; }
    internal IReadOnlyDictionary<string, ServedJson> TitleData { get; }
    internal IReadOnlyDictionary<string, byte[]> Downloads { get; }

    /// <exception cref="ServerContentException">A file is missing or can't be read. See also <see cref="FindFaults"/>.</exception>
    public static ServerContent Load(string folder) => new(new ContentFiles(folder));

    /// <summary>The ids of all items of the catalogue, read without the rest of the content.</summary>
    public static HashSet<string> ListItemIds(string folder) =>
        [.. new Catalogue(new ContentFiles(folder)).Items.Select(item => item.ItemId)];

    /// <summary>The same content with one file changed, in memory alone.</summary>
    public ServerContent With(string file, Action<JToken> edit) => new(files.With(file, edit));

    /// <summary>Where the files contradict each other, or name what isn't there.</summary>
    /// <param name="hasText">Whether the game's tables have a text. Left out, names aren't looked at.</param>
    public IReadOnlyList<ServerContentException> FindFaults(Func<string, bool>? hasText = null) =>
        new ServerContentCheck(this, files, hasText ?? (_ => true)).Run();

    /// <summary>The game's own files name a subclass with "class"; the reader of title data knows it as "ClassName".</summary>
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

/// <summary>A value that the game keeps a copy of, and asks for only when its hash has changed.</summary>
sealed class ServedJson(JToken value)
{
    public string Json { get; } = value.ToText();

    /// <summary>Never 0, which means that the game has no copy.</summary>
    public int Hash => field != 0 ? field : field = HashOf(Json);

    static int HashOf(string json) =>
        BinaryPrimitives.ReadInt32LittleEndian(SHA256.HashData(Encoding.UTF8.GetBytes(json))) is not 0 and var hash ? hash : 1;
}

/// <summary>Switches and figures, the same for everybody. The game reads them, and so do the server's rules.</summary>
sealed class RemoteConfig(ContentJson file)
{
    public Dictionary<string, string> Texts { get; } = file.Members.ToDictionary(
        member => member.Name,
        member => member.Json.Value is JValue { Value: string text } ? text : member.Json.Value.ToText());

    public bool IsOn(string key, bool whenAbsent = false) =>
        Texts.TryGetValue(key, out string? text) ? bool.TryParse(text, out bool isOn) && isOn : whenAbsent;

    public int? Number(string key) => int.TryParse(Texts.GetValueOrDefault(key), out int number) ? number : null;
}

/// <param name="MaxLevelCoins">The most that one win is believed to have earned; so is <paramref name="MaxLevelGemPoints"/>.</param>
/// <param name="StandingGoalsPerDay">How often a day one generator of standing goals pays.</param>
/// <param name="TutorialItems">What a lesson may give away.</param>
/// <param name="MigrationGift">The bundle for a save from before version 3.</param>
sealed record ServerRules(
    Dictionary<string, int> StartingBalances, int MaxLevelCoins, int MaxLevelGemPoints, int StandingGoalsPerDay,
    List<string> TutorialItems, string MigrationGift);

sealed record PromoCode(string Code, string ItemId, DateTime? Expires = null);

/// <summary>A letter to everybody, as far as the server reads it.</summary>
/// <param name="Data">For a letter of the type Reward, the reward.</param>
/// <param name="LocId">The id of the title's text, as the message is that of the body's.</param>
sealed record GlobalLetter(string Guid, MailType Type, DateTime Expires, JObject? Data = null, string? LocId = null, string? Message = null)
{
    public Reward? Reward => Type == MailType.Reward ? Reward.Read(Data) : null;
}

/// <summary>Somebody from the story who is a lone player's friend and rival.</summary>
/// <param name="Id">The actor, whose portrait and looks are shown.</param>
/// <param name="Furniture">What the ids of the furniture in the neighbour's room begin with.</param>
/// <param name="LevelsAhead">Of the player who visits.</param>
/// <param name="AnswersAfterMinutes">Until a life that was asked for arrives.</param>
sealed record Neighbour(string Id, string Name, int RoomID, string Furniture, int LevelsAhead, int AnswersAfterMinutes, int MedalsPerDay)
{
    /// <summary>Says that this is no real player.</summary>
    public string PublicName => $"{Name} (story)";
}
